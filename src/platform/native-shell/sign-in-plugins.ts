import { type AppleAnswer, type FacebookAnswer, type GoogleAnswer, type GoogleOptions, plugins } from './plugins';

/** What the phone knows of its user's accounts elsewhere. Each rejects with the plugin's own error. */
export interface SignInPlugins {
  google: {
    login(options: GoogleOptions): Promise<GoogleAnswer>;
    /** The next sign-in asks again who it is. */
    logout(): Promise<void>;
  };
  apple(): Promise<AppleAnswer>;
  facebook(): Promise<FacebookAnswer>;
  /** Opens a window inside the application, until `read` finds an answer in an address where it goes. Answers nothing
   *  when the user closes it before. */
  askInBrowser(address: string, read: (address: string) => string | undefined): Promise<string | undefined>;
}

const FULL_NAME = 0;
const EMAIL = 1;

/** Without its plugin the phone's application can't offer to sign in with it. */
export const canSignInWith = (provider: 'google' | 'facebook' | 'apple'): boolean =>
  !plugins.cordova ||
  provider === 'apple' ||
  Boolean(provider === 'google' ? plugins.plugins?.googleplus : plugins.facebookConnectPlugin);

/** An edition's shell may leave a plugin out. */
function installed<Plugin>(plugin: Plugin | undefined, name: string): Plugin {
  if (!plugin) throw new Error(`The phone's application has no plugin for ${name}`);
  return plugin;
}

export const signInPlugins: SignInPlugins = {
  google: {
    login: (options) =>
      new Promise((resolve, reject) =>
        installed(plugins.plugins?.googleplus, 'Google').login(options, resolve, reject),
      ),
    logout: () =>
      new Promise((resolve, reject) => installed(plugins.plugins?.googleplus, 'Google').logout(resolve, reject)),
  },
  apple: () =>
    new Promise((resolve, reject) =>
      installed(plugins.cordova?.plugins?.SignInWithApple, 'Apple').signin(
        { requestedScopes: [FULL_NAME, EMAIL] },
        resolve,
        reject,
      ),
    ),
  facebook: () =>
    new Promise((resolve, reject) =>
      installed(plugins.facebookConnectPlugin, 'Facebook').login(['public_profile', 'email'], resolve, reject),
    ),

  askInBrowser: (address, read) =>
    new Promise((resolve) => {
      const browser = installed(plugins.cordova?.InAppBrowser, 'a browser').open(address, '_blank');
      browser.addEventListener('loadstart', ({ url = '' }) => {
        const answer = read(url);
        if (answer === undefined) return;
        resolve(answer);
        browser.close();
      });
      // Not where: the address may hold a token.
      browser.addEventListener('loaderror', ({ message }) => console.error(message));
      browser.addEventListener('exit', () => resolve(undefined));
    }),
};
