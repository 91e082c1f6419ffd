import { config } from '../../config';
import { type Device, readDevice } from './device';
import { type HealthStore, healthStore } from './health-store';
import { keepAwake } from './keep-awake';
import { type Permissions, shellPermissions } from './permissions';
import {
  type AppLink,
  type InAppWindow,
  navigatorPlugins,
  type PushChannel,
  type PushConnection,
  type PushOptions,
  plugins,
} from './plugins';
import { openSecureStorage, type SecureStorage } from './secure-storage';
import { type ShellMicrophone, shellMicrophone } from './shell-microphone';
import { type SignInPlugins, signInPlugins } from './sign-in-plugins';

/** Adapter of the phone's native functions, which Cordova plugins provide. In a browser, most members use the browser's
 *  own function, or do nothing if it has none. */
export interface NativeShell {
  /** true in the phone's application, false in a browser */
  readonly isPresent: boolean;
  readonly device: Device;
  /** Calls `handler` once the plugins are ready. Never calls it in a browser. */
  onReady(handler: () => void): void;
  /** Calls `handler` when the application goes to the background, or in a browser when its tab is hidden. */
  onPause(handler: () => void): void;
  onResume(handler: () => void): void;
  /** Closes the application. Used for Android's back button when there is no screen to go back to. */
  leave(): void;
  /** Resolves with the user's language tags, the preferred one first. */
  getPreferredLanguages(): Promise<readonly string[]>;
  /** Shows a message, and resolves once the user has closed it. A browser shows it in its own plain window. */
  alert(message: string, title?: string, button?: string): Promise<void>;
  /** Resolves with true if the user has pressed the first button, otherwise with false. The user can also close the
   *  question without pressing a button, for example with the phone's Back button. With `isChoice`, the promise then
   *  never resolves, because neither button means "cancel". */
  confirm(message: string, title?: string, buttons?: string[], isChoice?: boolean): Promise<boolean>;
  /** In the phone's application, opens an address in the phone's browser. If the application itself runs in a browser,
   *  opens a new window. That window can access this one as its `opener`, unless `features` forbid it. */
  openWindow(address: string, target?: string, features?: string): void;
  /** Opens a page over the application, without an address bar. Returns undefined in a browser. */
  openPage(address: string): InAppWindow | undefined;
  /** Sign-in with an account of Google, Apple or Facebook, for the phone only. In a browser, the providers' own scripts
   *  do this. */
  readonly signIn: SignInPlugins;
  /** Microphone for the phone's application, whose web view doesn't record reliably. Not available in a browser, which
   *  can record by itself. */
  readonly microphone: ShellMicrophone;
  /** Permissions for Android only. On other systems, the web view itself asks the user. */
  readonly permissions: Permissions;
  /** Health data of the phone. Not available in a browser. */
  readonly healthStore: HealthStore;
  /** Keeps the screen on until the returned function is called. */
  keepAwake(): () => void;
  copyText(text: string): Promise<void>;
  isOnline(): boolean;
  /** Shows the phone's status bar. In a browser, this function and `hideStatusBar` do nothing. */
  showStatusBar(): void;
  hideStatusBar(): void;
  isKeyboardVisible(): boolean;
  /** Calls `handler` when the phone opens a link to the site in the application (deep link). Never in a browser. */
  onAppLink(handler: (link: AppLink) => void): void;
  /** Connects to the phone's push notifications. Returns undefined in a browser, which has web push instead. */
  connectPush(options: PushOptions): PushConnection | undefined;
  createPushChannel(channel: PushChannel): Promise<void>;
  /** Reports the installation to the advertising partner. Does nothing in a browser. */
  startAttribution(options: object): Promise<void>;
  /** Opens the phone's protected storage. Resolves with undefined in a browser. */
  openSecureStorage(): Promise<SecureStorage | undefined>;
}

const onVisibility = (state: DocumentVisibilityState, handler: () => void) =>
  document.addEventListener('visibilitychange', () => {
    if (document.visibilityState === state) handler();
  });

/** Creates the adapter. Cordova's script must have run before, because its global object `cordova` shows that the page
 *  runs in the phone's application. */
export function createNativeShell(): NativeShell {
  const isPresent = plugins.cordova !== undefined;
  const device = readDevice(config.vemoraUserAgent ?? navigator.userAgent);

  return {
    isPresent,
    device,

    // If a listener of `deviceready` is added after the event, Cordova calls it immediately.
    onReady: (handler) => document.addEventListener('deviceready', handler, { once: true }),
    onPause: (handler) => (isPresent ? document.addEventListener('pause', handler) : onVisibility('hidden', handler)),
    onResume: (handler) =>
      isPresent ? document.addEventListener('resume', handler) : onVisibility('visible', handler),

    leave: () => navigatorPlugins().app?.exitApp(),

    getPreferredLanguages: () =>
      new Promise((resolve) => {
        const known = () => resolve(navigator.languages);
        const { globalization } = navigatorPlugins();
        if (!globalization) return known();
        // The plugin is asked first, because the web view lists only languages that the application supports.
        globalization.getPreferredLanguage(({ value }) => resolve([value, ...navigator.languages]), known);
      }),

    alert: (message, title, button) =>
      new Promise((resolve) => {
        const { notification } = navigatorPlugins();
        if (notification) return notification.alert(message, resolve, title, button);
        alert(message);
        resolve();
      }),
    confirm: (message, title, buttons, isChoice) =>
      new Promise((resolve) => {
        const { notification } = navigatorPlugins();
        if (!notification) return resolve(confirm(message));
        const answer = (button: number) => (button || !isChoice) && resolve(button === 1);
        notification.confirm(message, answer, title, buttons);
      }),

    openWindow(address, target = '_blank', features) {
      const inSystemBrowser = plugins.cordova?.InAppBrowser;
      if (inSystemBrowser) inSystemBrowser.open(address, '_system');
      else open(address, target, features);
    },
    openPage: (address) => plugins.cordova?.InAppBrowser?.open(address, '_blank', 'location=no'),

    signIn: signInPlugins,
    microphone: shellMicrophone,
    permissions: shellPermissions,
    healthStore,
    keepAwake,

    async copyText(text) {
      const clipboard = plugins.cordova?.plugins?.clipboard;
      if (clipboard) await new Promise<void>((resolve, reject) => clipboard.copy(text, resolve, reject));
      else await navigator.clipboard.writeText(text);
    },

    isOnline() {
      // On iOS the web view's own value is more reliable than the plugin's.
      if (!isPresent || device.system === 'ios') return navigator.onLine;
      return navigatorPlugins().connection?.type !== 'none';
    },

    showStatusBar() {
      const bar = plugins.StatusBar;
      if (device.system === 'android') bar?.backgroundColorByHexString('#ffffff');
      bar?.styleDefault();
      bar?.show();
    },
    hideStatusBar() {
      // On Android the status bar stays visible, because the web view would lay out the page again after hiding it.
      if (device.system !== 'android') plugins.StatusBar?.hide();
    },
    isKeyboardVisible: () => plugins.Keyboard?.isVisible ?? false,

    onAppLink: (handler) => plugins.universalLinks?.subscribe('openAppLink', handler),

    connectPush: (options) => plugins.PushNotification?.init(options),
    createPushChannel: (channel) =>
      new Promise((resolve, reject) => {
        if (plugins.PushNotification) plugins.PushNotification.createChannel(resolve, reject, channel);
        else resolve();
      }),

    startAttribution: (options) =>
      new Promise((resolve, reject) => {
        const sdk = plugins.plugins?.appsFlyer;
        if (sdk) sdk.initSdk(options, resolve, reject);
        else resolve();
      }),

    openSecureStorage,
  };
}
