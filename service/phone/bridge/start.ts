/*
 * Makes a desktop browser page behave like the phone that the global `phoneSystem` names, which
 * must be set before this script runs. The user agent, `phone`, an empty `cordova` and the wrapped
 * `addEventListener` are there at once. After `WAKING` milliseconds the plugins follow, and then
 * `deviceready` is raised.
 */
import type { AppLink, NavigatorPlugins, Plugins } from '../../../src/platform/native-shell/plugins';
import { audioinput, connection, permissions, refuse, SecureStorage, signInPlugins } from './device';
import { drawEdges } from './edges';
import { becomeReady, keepReadiness, raise } from './events';
import { healthkit } from './health-store';
import { press, pushPlugin, startWith } from './notices';
import { inAppBrowser, notification } from './windows';

/** Kind of phone that this script simulates in a desktop browser. */
const { phoneSystem: system } = globalThis as unknown as { phoneSystem: 'ios' | 'android' };

const agents = {
  ios: 'Mozilla/5.0 (iPhone; CPU iPhone OS 17_4 like Mac OS X) AppleWebKit/605.1.15 (KHTML, like Gecko) Mobile/15E148',
  android:
    'Mozilla/5.0 (Linux; Android 14; Pixel 7; wv) AppleWebKit/537.36 (KHTML, like Gecko) Version/4.0 Chrome/126.0.0.0 Mobile Safari/537.36',
};
/** Milliseconds until the plugins are available. */
const WAKING = 100;

/**
 * Has no effect until the application subscribes. A later subscription replaces the earlier one.
 */
let onLink: (link: AppLink) => void = () => {};

const plugins: Plugins = {
  audioinput,
  StatusBar: { show() {}, hide() {}, styleDefault() {}, backgroundColorByHexString() {} },
  Keyboard: { isVisible: false },
  universalLinks: {
    subscribe(_event, handler) {
      onLink = handler;
    },
  },
  PushNotification: pushPlugin,
  plugins: {
    insomnia: { keepAwake() {}, allowSleepAgain() {} },
    googleplus: signInPlugins.google,
    ...(system === 'ios' && { healthkit }),
  },
  facebookConnectPlugin: signInPlugins.facebook,
};
const ofNavigator: NavigatorPlugins = {
  notification,
  globalization: { getPreferredLanguage: (done) => done({ value: navigator.language }) },
  connection,
  ...(system === 'android' && { app: { exitApp: () => location.replace('about:blank') } }),
};

/** Actions of the phone's user, for tests and for the browser's console. */
const phone = {
  pressBack: () => raise('backbutton'),
  leave: () => raise('pause'),
  comeBack: () => raise('resume'),
  pressNotice: press,
  startWithNotice: startWith,
  refuse,
  openLink: (path: string, params: AppLink['params'] = {}) => onLink({ path, params }),
};

/**
 * Defines own properties, because some names, such as `navigator.userAgent`, have only a getter on
 * the prototype, which a plain assignment can't change.
 */
const lend = (object: object, members: object) => {
  for (const [name, value] of Object.entries(members))
    Object.defineProperty(object, name, { value, configurable: true, writable: true });
};

lend(navigator, { userAgent: agents[system] });
// The application recognizes a phone by the object `cordova`, so this object exists from the start. Its plugins follow
// later, as on a real phone.
const cordova: Plugins['cordova'] = {};
lend(globalThis, { phone, cordova });
// Must run before the application adds its listeners, since only those added through the replaced
// method are still called once the event has passed.
keepReadiness();
if (system === 'ios') drawEdges();
// Switching to another browser tab counts as leaving the application.
document.addEventListener('visibilitychange', () => (document.hidden ? phone.leave() : phone.comeBack()));
setTimeout(() => {
  lend(globalThis, plugins);
  lend(navigator, ofNavigator);
  // Fills the object that was published earlier instead of replacing it, so that code which
  // already holds a reference to it sees the plugins.
  Object.assign(cordova, {
    InAppBrowser: inAppBrowser,
    plugins: {
      SecureStorage,
      clipboard: { copy: (text: string, done: () => void) => void navigator.clipboard.writeText(text).then(done) },
      ...(system === 'android' ? { permissions } : { SignInWithApple: signInPlugins.apple }),
    },
  });
  // Comes last, because a listener of `deviceready` can use the plugins at once.
  becomeReady();
}, WAKING);
