// @vitest-environment happy-dom
import { afterEach, expect, test, vi } from 'vitest';
import { createNativeShell } from '.';

const IPHONE = 'Mozilla/5.0 (iPhone; CPU iPhone OS 17_4 like Mac OS X) AppleWebKit/605.1.15 Mobile/15E148';
const ANDROID = 'Mozilla/5.0 (Linux; Android 14; Pixel 7) AppleWebKit/537.36 Chrome/124.0.0.0 Mobile Safari/537.36';

/**
 * Stubs the globals before creating the shell, because createNativeShell reads `cordova` and the
 * user agent once, at creation. The default empty `cordova` makes the shell act as in the phone's
 * application; a test passes `cordova: undefined` to get a browser. Plugins that live on
 * `navigator` go into `ofNavigator`.
 */
function shell(userAgent: string, plugins: object, ofNavigator: object = {}) {
  for (const [name, plugin] of Object.entries({ cordova: {}, ...plugins })) vi.stubGlobal(name, plugin);
  vi.stubGlobal('navigator', { userAgent, onLine: true, languages: ['en-US'], ...ofNavigator });
  return createNativeShell();
}

afterEach(() => vi.unstubAllGlobals());

// Only Android in the application asks the connection plugin, and `onLine` is ignored there: type
// `wifi` gives true although `onLine` is false. Without the plugin the type is undefined, which
// differs from `none` and so counts as online. The iPhone and the browser return `onLine`, true by
// default.
test.each<[string, string, object, object, boolean]>([
  ['Android without a connection', ANDROID, {}, { connection: { type: 'none' } }, false],
  ['Android with one', ANDROID, {}, { connection: { type: 'wifi' }, onLine: false }, true],
  ['Android without the plugin', ANDROID, {}, { onLine: false }, true],
  ['an iPhone', IPHONE, {}, { connection: { type: 'none' } }, true],
  ['a browser', ANDROID, { cordova: undefined }, { connection: { type: 'none' } }, true],
])('%s is online: %#', (_where, userAgent, plugins, ofNavigator, isOnline) => {
  expect(shell(userAgent, plugins, ofNavigator).isOnline()).toBe(isOnline);
});

test('the language of the phone comes before those of its web view', async () => {
  const globalization = { getPreferredLanguage: (done: (answer: object) => void) => done({ value: 'de-AT' }) };
  expect(await shell(IPHONE, {}, { globalization }).getPreferredLanguages()).toEqual(['de-AT', 'en-US']);
  const broken = { getPreferredLanguage: (_done: unknown, failed: () => void) => failed() };
  expect(await shell(IPHONE, {}, { globalization: broken }).getPreferredLanguages()).toEqual(['en-US']);
});

test('only an iPhone hides its status bar', () => {
  const hide = vi.fn();
  shell(ANDROID, { StatusBar: { hide } }).hideStatusBar();
  expect(hide).not.toHaveBeenCalled();
  shell(IPHONE, { StatusBar: { hide } }).hideStatusBar();
  expect(hide).toHaveBeenCalledOnce();
});

test('secure storage answers nothing for a key that it does not hold', async () => {
  const kept = new Map([['a', '1']]);
  class SecureStorage {
    /**
     * Readiness is reported in a microtask, after the constructor has returned. The callback of
     * openSecureStorage uses the new object, so a direct call would reach its variable before it
     * is assigned.
     */
    constructor(ready: () => void) {
      queueMicrotask(ready);
    }
    get = (done: (value: string) => void, failed: (error: Error) => void, key: string) =>
      kept.has(key) ? done(kept.get(key)!) : failed(new Error('Key not found'));
  }
  const storage = await shell(IPHONE, { cordova: { plugins: { SecureStorage } } }).openSecureStorage();
  expect([await storage?.read('a'), await storage?.read('b')]).toEqual(['1', undefined]);
});
