import { vi } from 'vitest';
import { shippedConfiguration } from '../config';
import { texts } from '../localization';
import { FakeStorage } from '../shell/storage/fake-storage';
import { completePageValues } from './start/page-defaults';

/** Fakes a sign-in page for tests in plain Node: its address, empty storage, and default settings. */
export function openTestPage(address = 'https://app.example/m-login/'): void {
  vi.stubGlobal('location', new URL(address));
  vi.stubGlobal('localStorage', new FakeStorage());
  vi.stubGlobal('sessionStorage', new FakeStorage());
  vi.stubGlobal('navigator', { userAgent: 'test' });
  vi.stubGlobal('document', { cookie: '', documentElement: { lang: 'en' } });
  for (const [name, value] of Object.entries(shippedConfiguration)) vi.stubGlobal(name, value);
  completePageValues();
  texts._language = 'en';
}
