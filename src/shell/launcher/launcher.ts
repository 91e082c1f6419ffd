import { config } from '../../config';
import type { NativeShell } from '../../platform/native-shell';
import { segment } from '../requests/rest-path';
import { TimeLimit } from '../requests/time-limit';
import { findSiteRoot } from '../site/site-root';
import { localItems } from '../storage/device-storage';
import { stored } from '../storage/keys';
import { parseJson } from '../storage/stored-value';
import { type UserData, withoutPrivateKeys } from '../user/user-data';

// English texts, because they appear before a language is chosen.
const UPDATE = 'A new version of Vemora is available. Please update now.';
const OFFLINE = 'There was a problem connecting to Vemora. Please try again.';

interface Needs {
  shell: Pick<NativeShell, 'onReady' | 'onResume' | 'alert' | 'openWindow' | 'getPreferredLanguages'>;
  /** Prepares the private keys of a user without an account. */
  prepareKeys(siteRoot: string, userData: UserData): Promise<unknown>;
  openPage(file: string): void;
  /** logs an error without the secrets that it may contain */
  logError(error: unknown): void;
}

/** Starts the phone's application: loads the user data, then opens the home page or the sign-in page. */
export class Launcher {
  readonly #siteRoot: string;
  /** Resolves when the phone's plugins are loaded and a language is chosen. */
  readonly #ready: Promise<void>;
  readonly #isAnonymous: boolean;
  /** The stored `vemoCurrentUser` as unparsed text, or null if there is none. A user without an account is signed in
   *  with it again when the application starts. */
  readonly #anonymousUser: string | null;

  constructor(private readonly needs: Needs) {
    const host = config.vemoraUrl || config.clientConfig.domainName;
    stored.vemoraUrl.write(host);
    this.#siteRoot = findSiteRoot(host, location);
    this.#ready = new Promise<void>((resolve) => needs.shell.onReady(resolve)).then(() => this.#chooseLanguage());

    const isSocialUser = stored.vemoIsSocialUser.read();
    if (isSocialUser === undefined) stored.vemoIsSocialUser.write(false);
    this.#isAnonymous = isSocialUser !== true;
    this.#anonymousUser = stored.vemoCurrentUser.read() ? localItems.getItem(stored.vemoCurrentUser.key) : null;
  }

  async start(): Promise<void> {
    if (this.#isAnonymous && !this.#anonymousUser) {
      // Waits until the phone's language is known, because the sign-in page has a file for each language.
      await this.#ready;
      this.#open('login');
      return;
    }
    try {
      const userData = await this.#loadUserData();
      if (this.#isAnonymous) await this.needs.prepareKeys(this.#siteRoot, userData);
      if (userData.requiresUpdate && userData.version !== config.vemoraVersion) await this.#demandUpdate();
      else this.#open('home', userData.language);
    } catch (error) {
      this.needs.logError(error);
      this.#open('login');
    }
  }

  /** Resolves with the user data of the last start if the service can't be reached. */
  async #loadUserData(): Promise<UserData> {
    const limit = new TimeLimit();
    const answer = await this.#request(limit.signal).catch(() => undefined);
    limit.clear();
    if (!answer) {
      const known = stored.vemo.read();
      if (known) {
        stored.isUserDataOld.write(true);
        return known;
      }
      await this.#ready;
      await this.needs.shell.alert(OFFLINE);
      return this.#loadUserData();
    }
    const { response, reply } = answer;
    if (!response.ok) throw new Error(`service error: ${reply}`);
    const userData = parseJson<UserData>(reply);
    // The error doesn't quote the reply, because that may contain keys.
    if (!userData) throw new Error('service error: the reply is no JSON');

    const session = response.headers.get('X-Vemora-Session');
    if (session) stored.sessionCookie.write(session);
    if (userData.user) stored.vemoCurrentUser.write(userData.user);
    stored.vemo.write(withoutPrivateKeys(userData));
    return userData;
  }

  /** Requests the user data. Also rejects if the connection is lost in the middle of the reply. */
  async #request(signal: AbortSignal): Promise<{ response: Response; reply: string }> {
    const session = stored.sessionCookie.read();
    const path = this.#isAnonymous ? `/user-data-mobile${segment(this.#anonymousUser)}` : '/user-data';
    const response = await fetch(`${this.#siteRoot}${path}?tzOffset=${new Date().getTimezoneOffset()}`, {
      cache: 'no-store',
      signal,
      headers: {
        'Content-Type': 'application/json; charset=utf-8',
        'X-Vemora-Version': config.vemoraBuildVersion,
        ...(this.#isAnonymous && { 'X-Vemora-Authenticate': 'true' }),
        ...(!this.#isAnonymous && session && { 'X-Vemora-Session': session }),
      },
    });
    return { response, reply: await response.text() };
  }

  /** Asks for an update again and again, because this version can't work with the service any more. Never resolves. */
  async #demandUpdate(): Promise<void> {
    const { shell } = this.needs;
    await this.#ready;
    shell.onResume(() => void shell.alert(UPDATE));
    for (;;) {
      await shell.alert(UPDATE);
      shell.openWindow(config.vemoraProducer);
    }
  }

  async #chooseLanguage(): Promise<void> {
    if (stored.language.read()) return;
    for (const tag of await this.needs.shell.getPreferredLanguages()) {
      const language = findLanguage(tag);
      if (language) {
        stored.language.write(language);
        return;
      }
    }
    stored.language.write('en');
  }

  /** Opens a page in the wanted language. Each language has a file of its own. */
  #open(page: 'home' | 'login', wanted?: string): void {
    const language = findLanguage(wanted) ?? findLanguage(stored.language.read()) ?? 'en';
    if (wanted) stored.language.write(language);
    this.needs.openPage(`${page}.${language}.html`);
  }
}

/** Returns the id of the application's language that fits a tag such as "tr-BG". Looks for the tag's language first
 *  ("tr"). If the application doesn't have that language, looks for the tag's country ("bg"), because many countries
 *  have the same code as their language. */
function findLanguage(tag = ''): string | undefined {
  const [language, ...rest] = tag.toLowerCase().split('-');
  const ids = config.supportedLanguages.map(({ id }) => id);
  return [language, rest.at(-1)].find((part) => part && ids.includes(part));
}
