// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { nextTick } from 'vue';
import { fakeServices } from '../shell/fake-services';
import { type Tab, TabStrip } from '../toolkit/tab-strip';
import { customize } from './customization';

// Replaces the publishing of names by an entry in the log, but keeps the real `guardTabs`, whose
// effect on the tab strip is tested below. The arrow function may mention `log` above its
// declaration, because it reads the constant only when called.
vi.mock('./public-names/of-editions', async () => ({
  publishForEditions: () => void log.push('names'),
  ...(await import('./public-names/guard-tabs')),
}));

const log: string[] = [];
/**
 * A promise that never settles. Passed as `isLate`, it leaves the race in `customize` to the
 * edition's changes.
 */
const inTime = new Promise(() => {});
const tabs = [{ id: 'messages', label: 'Messages', icon: '' }];
let tabStrip: TabStrip;
const app = { tabStrip: new TabStrip() };
const services = fakeServices({
  app,
  featureParts: { fetchRest: async () => void log.push('features') },
  reports: { trackError: (error) => void log.push(String(error)) },
});

beforeEach(() => {
  log.length = 0;
  tabStrip = app.tabStrip = new TabStrip();
  // Copies the tab objects, because some tests rename or hide a tab in place, and `tabs` also
  // serves as the expected result.
  tabStrip.tabs = tabs.map((tab) => ({ ...tab }));
  vi.stubGlobal('editionScript', '');
});
afterEach(() => vi.unstubAllGlobals());

test('an edition changes the application once all features are there, and its fault is reported', async () => {
  // An object without `registerUICustomization` is enough for `isCustomized` to see an edition
  // here.
  vi.stubGlobal('VemoraPatientApp', {
    callUICustomization() {
      log.push('customized');
      throw new Error('a typing error');
    },
  });
  await customize(services, inTime);
  expect(log).toEqual(['features', 'names', 'customized', 'Error: a typing error']);
});

test('an edition whose script is never answered keeps nobody from their messages, and counts when it comes after all', async () => {
  vi.stubGlobal('editionScript', 'https://clinic.example/slow.js');
  vi.stubGlobal('VemoraPatientApp', { callUICustomization: () => log.push('customized') });
  // Keeps the script element out of the document, so that nothing is loaded and `onload` waits
  // until the test calls it.
  const append = vi.spyOn(document.body, 'append').mockImplementation(() => {});
  // With `isLate` already resolved, the race ends although the script is still outstanding.
  await customize(services, Promise.resolve());
  log.push('started');
  (append.mock.lastCall![0] as HTMLScriptElement).onload!(new Event('load'));
  // The clinic's function runs a few promise steps after `onload`, so the log is polled instead of
  // read at once.
  await vi.waitFor(() => expect(log).toEqual(['features', 'names', 'started', 'customized']));
});

const own = { id: 'clinic', label: 'Rosenhof', icon: '' };

// The first two rows look for `message`, while the tab's id is `messages`. So `filter` yields an
// empty list, and `find` yields `undefined`, which is pushed into the strip as if it were a tab.
test.each<[string, () => unknown, Tab[]]>([
  ['takes all away', () => tabStrip.tabs.splice(0, 9, ...tabStrip.tabs.filter(({ id }) => id === 'message')), tabs],
  ['finds none', () => tabStrip.tabs.push(tabStrip.tabs.find(({ id }) => id === 'message')!, own), [...tabs, own]],
  ['forgets an answer', () => Object.assign(tabStrip, { tabs: undefined }), tabs],
  ['puts one in the place of the list', () => Object.assign(tabStrip, { tabs: own }), tabs],
])('an edition that %s by a wrong name for a tab keeps nobody from their messages', async (_, change, left) => {
  const log = vi.spyOn(console, 'error').mockReturnValue();
  const areSound = () => tabStrip.tabs.every(({ id }) => id);
  vi.stubGlobal('VemoraPatientApp', { callUICustomization: () => [change(), areSound()] });
  await customize(services, inTime);
  expect(tabStrip.tabs).toEqual(left);
  expect(log).toHaveBeenCalled();
});

test('a clinic that takes tabs out to put them elsewhere has each once', async () => {
  tabStrip.tabs.push({ ...own });
  const callUICustomization = async () => {
    // Leaves the strip empty until the timeout is over. If the messages were put back meanwhile,
    // the later push would add them a second time.
    const taken = tabStrip.tabs.splice(0);
    await new Promise((resolve) => setTimeout(resolve));
    tabStrip.tabs.push(...taken.reverse());
  };
  vi.stubGlobal('VemoraPatientApp', { callUICustomization });
  await customize(services, inTime);
  await nextTick();
  expect(tabStrip.tabs).toEqual([own, ...tabs]);
});

test.each([
  ['taken away', () => tabStrip.tabs.shift()],
  ['given another name to', () => Object.assign(tabStrip.tabs[0]!, { id: 'clinic' }) && tabStrip.tabs.pop()],
  ['hidden', () => Object.assign(tabStrip.tabs[0]!, { isHidden: true })],
])('a clinic that has %s the messages has them back once somebody writes', async (_, change) => {
  // The array is evaluated from left to right. The clinic's tab is therefore in the list before
  // the change, `tabs[0]` is still the messages, and `pop` removes the clinic's own tab.
  vi.stubGlobal('VemoraPatientApp', { callUICustomization: () => [tabStrip.tabs.push(own), change()] });
  await customize(services, inTime);
  const shown = () => tabStrip.tabs.filter(({ isHidden }) => !isHidden).map(({ id }) => id);
  expect(shown()).toEqual(['clinic']);
  // A badge on the messages is the sign that somebody has written. The position is looked up now,
  // because the change may have moved the tab.
  tabStrip.setBadge(
    tabStrip.tabs.findIndex(({ id }) => id === 'messages'),
    2,
  );
  await nextTick();
  expect(shown().sort()).toEqual(['clinic', 'messages']);
});

test('a page without an edition waits for nothing', async () => {
  const callUICustomization = vi.fn();
  // `registerUICustomization` without a `customizeFunction` marks the page's own object, so
  // `customize` returns before it fetches features or calls the function.
  vi.stubGlobal('VemoraPatientApp', { registerUICustomization() {}, callUICustomization });
  await customize(services, inTime);
  expect([log, callUICustomization.mock.calls]).toEqual([[], []]);
});
