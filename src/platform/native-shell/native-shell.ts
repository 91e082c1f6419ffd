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

/** What the phone lends the application. Where a browser can do the same it does; each member says so. */
export interface NativeShell {
  /** The page runs inside the phone's application. */
  readonly isPresent: boolean;
  readonly device: Device;
  /** The plugins are there. Never comes in a browser. */
  onReady(handler: () => void): void;
  /** The application goes to the background; in a browser its tab does. */
  onPause(handler: () => void): void;
  onResume(handler: () => void): void;
  /** Closes the application, as Android's back button does at the end of its way. */
  leave(): void;
  /** Language tags, the most wanted first. */
  getPreferredLanguages(): Promise<readonly string[]>;
  /** Resolves when the user closed it. Browsers show their own plain window. */
  alert(message: string, title?: string, button?: string): Promise<void>;
  /** Answers whether the first button was pressed. With `isChoice` there is no answer when none was. */
  confirm(message: string, title?: string, buttons?: string[], isChoice?: boolean): Promise<boolean>;
  /** Outside the application; in a browser in a new window that knows its opener, unless its `features` say otherwise. */
  openWindow(address: string, target?: string, features?: string): void;
  /** A page over the application, without a bar. Nothing in a browser. */
  openPage(address: string): InAppWindow | undefined;
  /** For sign-ins of others. Nothing of the kind in a browser, where they have scripts of their own. */
  readonly signIn: SignInPlugins;
  /** Only for the phone: its web view can't be relied on to record. */
  readonly microphone: ShellMicrophone;
  /** Only for Android: everywhere else the web view asks by itself. */
  readonly permissions: Permissions;
  /** Not available in a browser. */
  readonly healthStore: HealthStore;
  /** Keeps the screen on until the answered function is called. */
  keepAwake(): () => void;
  /** Puts the text on the clipboard. */
  copyText(text: string): Promise<void>;
  isOnline(): boolean;
  /** Nothing in a browser. */
  showStatusBar(): void;
  hideStatusBar(): void;
  isKeyboardVisible(): boolean;
  /** Links that the phone opens with the application. Nothing in a browser: the site handles them. */
  onAppLink(handler: (link: AppLink) => void): void;
  /** Nothing in a browser: it has web push. */
  connectPush(options: PushOptions): PushConnection | undefined;
  createPushChannel(channel: PushChannel): Promise<void>;
  /** Tells the advertising partner of the installation; nothing in a browser. */
  startAttribution(options: object): Promise<void>;
  /** Nothing in a browser. */
  openSecureStorage(): Promise<SecureStorage | undefined>;
}

const onVisibility = (state: DocumentVisibilityState, handler: () => void) =>
  document.addEventListener('visibilitychange', () => {
    if (document.visibilityState === state) handler();
  });

/** The bridge script has to run before. */
export function createNativeShell(): NativeShell {
  const isPresent = plugins.cordova !== undefined;
  const device = readDevice(config.vemoraUserAgent ?? navigator.userAgent);

  return {
    isPresent,
    device,

    // The bridge repeats this event to those who listen late.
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
        // The web view knows only the languages that the application is made for.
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
      // The web view of iOS knows better than the plugin.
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
      // Android would lay the page out anew each time.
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
