import { texts } from '../../localization';
import { deleteCookie } from '../../shell/helpers/cookies';
import { stored } from '../../shell/storage/keys';
import { pageValues } from '../page-values';
import { replyError } from '../server/sign-in-server';
import type { SignInServices } from '../services';
import { withLoader } from './with-loader';

type Needs = Pick<SignInServices, 'app' | 'page' | 'server'>;

/** Reads and changes the language of the pages. */
export class LanguageService {
  #chosen?: string;

  constructor(private readonly services: Needs) {}

  /** Language in which the home page will open. Setting it doesn't change the texts of this page. */
  get userLanguage(): string {
    return this.#chosen || texts._language || 'en';
  }

  set userLanguage(id: string) {
    this.#chosen = id;
    if (id) stored.language.write(id);
    else stored.language.remove();
  }

  /** name of the user's language, written in that language */
  get userLanguageName(): string {
    return this.languages.find(({ id }) => id === this.userLanguage)?.text ?? '';
  }

  /** all languages to choose from */
  get languages(): { id: string; text: string }[] {
    const names = texts as unknown as Record<string, string>;
    return pageValues.languages.map(({ id, key, text }) => ({ id, text: text || names[`client_${key}`] || id }));
  }

  /** Reloads this page in another language. */
  changeLanguage(id: string): Promise<void> {
    const { app, page, server } = this.services;
    return withLoader(app, async () => {
      deleteCookie('preloadUserLanguage');
      const answer = await server.ask(`${server.apiRoot}language/${encodeURIComponent(id)}`, { method: 'POST' });
      if (!answer.response.ok) throw replyError(answer, 'language');
      this.userLanguage = id;
      // The phone's application has a separate file for each language. In a browser, the site has stored the language,
      // so a reload is enough.
      const { href } = location;
      page.openPage(page.isNativeShell ? href.replace(`.${texts._language}.`, `.${id}.`) : href.replace(/#.*/, ''));
    });
  }
}
