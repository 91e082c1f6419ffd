/*
 * Compares everything that `readDevice` finds in complete user agents with the expected device.
 */
import { expect, test } from 'vitest';
import { type Device, readDevice } from './device';

// The tablet's user agent also names Chrome, so it checks that Samsung Internet is tried earlier;
// lacking "Mobile" makes it a tablet. The Macintosh has "OS X 10_15_7" but no iPhone, iPad or
// iPod, so it gets no system and version 0.
test.each<[string, string, Device]>([
  [
    'a phone',
    'Mozilla/5.0 (Linux; Android 14; Pixel 7) AppleWebKit/537.36 (KHTML, like Gecko) Chrome/124.0.0.0 Mobile Safari/537.36',
    { system: 'android', majorVersion: 14, isTablet: false, browser: 'Chrome 124.0.0.0' },
  ],
  [
    'a tablet',
    'Mozilla/5.0 (Linux; Android 13; SM-X700) AppleWebKit/537.36 (KHTML, like Gecko) SamsungBrowser/24.0 Chrome/117.0.0.0 Safari/537.36',
    { system: 'android', majorVersion: 13, isTablet: true, browser: 'Samsung Internet 24.0' },
  ],
  [
    'a web view without a browser name',
    'Mozilla/5.0 (iPhone; CPU iPhone OS 17_4 like Mac OS X) AppleWebKit/605.1.15 (KHTML, like Gecko) Mobile/15E148',
    { system: 'ios', majorVersion: 17, isTablet: false, browser: 'Web view' },
  ],
  [
    'a desktop computer',
    'Mozilla/5.0 (Macintosh; Intel Mac OS X 10_15_7) AppleWebKit/605.1.15 (KHTML, like Gecko) Version/17.4 Safari/605.1.15',
    { system: undefined, majorVersion: 0, isTablet: false, browser: 'Safari 17.4' },
  ],
])('%s', (_kind, userAgent, device) => {
  expect(readDevice(userAgent)).toEqual(device);
});
