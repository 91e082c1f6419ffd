// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { fakeServices } from '../shell/fake-services';
import { TabStrip } from '../toolkit/tab-strip';
import { customize } from './customization';

vi.mock('./public-names/of-editions', () => ({ publishForEditions: () => void log.push('names') }));

const log: string[] = [];
const tabs = [{ id: 'messages', label: 'Messages', icon: '' }];
const tabStrip = new TabStrip();
const isWrong = ({ id }: { id: string }) => id === 'message';
const services = fakeServices({
  app: { tabStrip },
  featureParts: { fetchRest: async () => void log.push('features') },
  reports: { trackError: (error) => void log.push(String(error)) },
});

beforeEach(() => {
  log.length = 0;
  tabStrip.tabs = [...tabs];
  vi.stubGlobal('editionScript', '');
});
afterEach(() => vi.unstubAllGlobals());

test('an edition changes the application once all features are there, and its fault is reported', async () => {
  vi.stubGlobal('VemoraPatientApp', {
    callUICustomization() {
      log.push('customized');
      throw new Error('a typing error');
    },
  });
  await customize(services);
  expect(log).toEqual(['features', 'names', 'customized', 'Error: a typing error']);
});

test('an edition whose script is never answered keeps nobody from their messages, and counts when it comes after all', async () => {
  vi.useFakeTimers();
  vi.stubGlobal('editionScript', 'https://clinic.example/slow.js');
  vi.stubGlobal('VemoraPatientApp', { callUICustomization: () => log.push('customized') });
  const append = vi.spyOn(document.body, 'append').mockImplementation(() => {});
  const start = customize(services).then(() => log.push('started'));
  await vi.waitFor(() => expect(append).toHaveBeenCalled(), 20_000);
  await vi.advanceTimersByTimeAsync(10_000);
  await start;
  (append.mock.lastCall![0] as HTMLScriptElement).onload!(new Event('load'));
  await vi.advanceTimersByTimeAsync(0);
  expect(log).toEqual(['features', 'names', 'started', 'customized']);
  vi.useRealTimers();
});

test.each<[string, () => unknown]>([
  ['takes all away, as by a wrong name', () => tabStrip.tabs.splice(0, 9, ...tabStrip.tabs.filter(isWrong))],
  ['adds one that there isn’t', () => tabStrip.tabs.push(tabStrip.tabs.find(isWrong)!)],
  ['moves one with the list around it', () => tabStrip.tabs.unshift(tabStrip.tabs.splice(0, 1) as never)],
  ['leaves no list', () => Object.assign(tabStrip, { tabs: undefined })],
])('an edition that %s keeps nobody from the tab of their messages', async (_mistake, callUICustomization) => {
  const log = vi.spyOn(console, 'error').mockReturnValue();
  log.mockClear();
  vi.stubGlobal('VemoraPatientApp', { callUICustomization });
  await customize(services);
  expect([tabStrip.tabs, log.mock.calls.length]).toEqual([tabs, 1]);
});

test('a page without an edition waits for nothing', async () => {
  const callUICustomization = vi.fn();
  vi.stubGlobal('VemoraPatientApp', { registerUICustomization() {}, callUICustomization });
  await customize(services);
  expect([log, callUICustomization.mock.calls]).toEqual([[], []]);
});
