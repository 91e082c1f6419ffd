import { type AppleAnswer, type FacebookAnswer, type GoogleAnswer, type GoogleOptions, plugins } from './plugins';

/** Sign-in on the phone with an account of Google, Apple or Facebook. Each function rejects with the error of its
 *  plugin. */
export interface SignInPlugins {
  google: {
    login(options: GoogleOptions): Promise<GoogleAnswer>;
    /** Signs out of Google, so that Google asks at the next sign-in which account to use. */
    logout(): Promise<void>;
  };
  apple(): Promise<AppleAnswer>;
  facebook(): Promise<FacebookAnswer>;
  /** Opens a browser window. Resolves with the first text that `read` returns for an address visited there. */
  askInBrowser(address: string, read: (address: string) => string | undefined): Promise<string | undefined>;
}

const FULL_NAME = 0;
const EMAIL = 1;

/** Returns whether the sign-in with an account of this provider can be offered. In the phone's application, Google and
 *  Facebook need their plugins. */
export const canSignInWith = (provider: 'google' | 'facebook' | 'apple'): boolean =>
  !plugins.cordova ||
  provider === 'apple' ||
  Boolean(provider === 'google' ? plugins.plugins?.googleplus : plugins.facebookConnectPlugin);

/** Returns the plugin, or throws if it is missing: a clinic's own phone application may leave some out. */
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
      // The address isn't logged, because it may hold a token.
      browser.addEventListener('loaderror', ({ message }) => console.error(message));
      browser.addEventListener('exit', () => resolve(undefined));
    }),
};
