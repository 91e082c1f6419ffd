// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { fakeServices } from '../shell/fake-services';
import { customize } from './customization';

const log: string[] = [];
const services = fakeServices({
  featureParts: { fetchRest: async () => void log.push('features') },
  reports: { trackError: (error) => void log.push(String(error)) },
});

beforeEach(() => {
  log.length = 0;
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
  expect(log).toEqual(['features', 'customized', 'Error: a typing error']);
});

test('a page without an edition waits for nothing', async () => {
  const callUICustomization = vi.fn();
  vi.stubGlobal('VemoraPatientApp', { registerUICustomization() {}, callUICustomization });
  await customize(services);
  expect([log, callUICustomization.mock.calls]).toEqual([[], []]);
});
