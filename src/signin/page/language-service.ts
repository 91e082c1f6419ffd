import { texts } from '../../localization';
import { deleteCookie } from '../../shell/helpers/cookies';
import { stored } from '../../shell/storage/keys';
import { pageValues } from '../page-values';
import { replyError } from '../server/sign-in-server';
import type { SignInServices } from '../services';
import { withLoader } from './with-loader';

type Needs = Pick<SignInServices, 'app' | 'page' | 'server'>;

/** The language of the pages. */
export class LanguageService {
  #chosen?: string;

  constructor(private readonly services: Needs) {}

  /** the one that the home page will open in; the texts of this page stay */
  get userLanguage(): string {
    return this.#chosen || texts._language || 'en';
  }

  set userLanguage(id: string) {
    this.#chosen = id;
    if (id) stored.language.write(id);
    else stored.language.remove();
  }

  /** in the language itself */
  get userLanguageName(): string {
    return this.languages.find(({ id }) => id === this.userLanguage)?.text ?? '';
  }

  /** all that can be chosen */
  get languages(): { id: string; text: string }[] {
    const names = texts as unknown as Record<string, string>;
    return pageValues.languages.map(({ id, key, text }) => ({ id, text: text || names[`client_${key}`] || id }));
  }

  /** Opens this page in the language. */
  changeLanguage(id: string): Promise<void> {
    const { app, page, server } = this.services;
    return withLoader(app, async () => {
      deleteCookie('preloadUserLanguage');
      const answer = await server.ask(`${server.apiRoot}language/${encodeURIComponent(id)}`, { method: 'POST' });
      if (!answer.response.ok) throw replyError(answer, 'language');
      this.userLanguage = id;
      // On the phone each language is a file; the site serves the remembered one.
      const { href } = location;
      page.openPage(page.isNativeShell ? href.replace(`.${texts._language}.`, `.${id}.`) : href.replace(/#.*/, ''));
    });
  }
}
