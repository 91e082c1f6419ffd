// @vitest-environment happy-dom
import { afterEach, expect, test, vi } from 'vitest';
import { completeConfiguration, config, shippedConfiguration } from '.';

// `completeConfiguration` keeps globals that are already set, so leftovers would pass for a
// deployment's settings in the next test. `vemoraUserAgent` is named separately because
// `shippedConfiguration` has no such key.
afterEach(() => {
  for (const name of [...Object.keys(shippedConfiguration), 'vemoraUserAgent'])
    Reflect.deleteProperty(globalThis, name);
  vi.unstubAllGlobals();
});

test('what a deployment sets stays, and what it leaves out is completed, also inside settings', () => {
  const identityPools = { production: 'pool' };
  Object.assign(globalThis, {
    vapidPublicKey: 'key',
    featuresConfig: { timezoneSupport: true },
    amazonCognitoConfig: { identityPools },
  });
  completeConfiguration();
  expect(config.vapidPublicKey).toBe('key');
  expect(config.featuresConfig).toEqual({ ...shippedConfiguration.featuresConfig, timezoneSupport: true });
  // Only the pools were set, so the region must come from the defaults.
  expect(config.amazonCognitoConfig).toMatchObject({ identityPools, region: 'us-east-1' });
  expect(config.pharmacyCountries).toEqual(['bg']);
});

test('what the site has written into the page is a setting of this visit', () => {
  // The element has to exist before the call, which reads it once.
  document.body.innerHTML = '<script type="application/json" id="values">{"vemoraStartMode":"book"}</script>';
  completeConfiguration();
  expect(config.vemoraStartMode).toBe('book');
  document.body.innerHTML = '';
});

test('an edition without a page for its terms links to none', () => {
  Object.assign(globalThis, { clientConfig: { productName: 'Clinic' } });
  completeConfiguration();
  // The clinic's link must return an empty address instead of the own edition's terms.
  expect([config.clientConfig.productName, config.clientConfig.termsLink()]).toEqual(['Clinic', '']);
});

test('links of the own edition follow the language of the page', () => {
  completeConfiguration();
  // Set after the configuration is complete, because the link reads the language at each call.
  document.documentElement.lang = 'de';
  expect(config.clientConfig.termsLink()).toMatch(/\/de\/terms$/);
});

// Both cases switch the test edition on, but the switch counts only on "localhost".
test.each([
  ['localhost', 'Patients Test'],
  ['production', 'Vemora'],
])('the test edition shows on %s: %s', (vemoraEnvironment, productName) => {
  Object.assign(globalThis, { vemoraEnvironment, featuresConfig: { testWhiteLabel: true } });
  completeConfiguration();
  expect(config.clientConfig.productName).toBe(productName);
});

// A tablet is a "MacIntel" with more than 2 touch points: 5 pass, 0 don't, and "Linux" fails with
// any number.
test.each([
  ['MacIntel', 5, true],
  ['MacIntel', 0, false],
  ['Linux', 5, false],
])('%s with %i touch points counts as a tablet: %s', (platform, maxTouchPoints, isTablet) => {
  vi.stubGlobal('navigator', { platform, maxTouchPoints });
  completeConfiguration();
  expect(/iPad/.test(config.vemoraUserAgent ?? '')).toBe(isTablet);
});
