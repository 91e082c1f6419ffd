/*
 * Checks that the page can write to `localStorage` after `openStorage`, whether the browser's
 * storage is full of cached records, has no room at all or is blocked. Each test installs its own
 * global storage, opens it, and then compares the returned flag with what can be read.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { FakeStorage } from './fake-storage';
import { openStorage } from './open-storage';
import { PageStorage } from './page-storage';

const device = (room: number, items: Record<string, string>) => {
  const storage = new FakeStorage(room);
  for (const [key, text] of Object.entries(items)) storage.setItem(key, text);
  return storage;
};

// `openStorage` also opens `sessionStorage`, so each test gets a fresh one with enough room.
beforeEach(() => {
  vi.unstubAllGlobals();
  vi.stubGlobal('sessionStorage', new PageStorage());
});

test('a device full of copies of the server’s records makes room', () => {
  // The items take 40,002 of 50,000 characters, so the 20,000 that are tried don't fit. The key
  // with the date marks `u1images` as a copy that may go; `securityKey` has no such partner and
  // stays.
  const storage = device(50_000, { securityKey: 'k', u1images: 'x'.repeat(40_000), u1images_dateUpdated: '1' });
  vi.stubGlobal('localStorage', storage);
  expect(openStorage()).toBe(true);
  expect([localStorage.getItem('securityKey'), localStorage.getItem('u1images')]).toEqual(['k', null]);
});

test('without any room the page reads what is there, and what it removes is gone for good', () => {
  const storage = device(10, { securityKey: 'k', language: 'de' });
  vi.stubGlobal('localStorage', storage);
  expect(openStorage()).toBe(false);
  localStorage.setItem('language', 'bg');
  expect([localStorage.getItem('securityKey'), localStorage.getItem('language')]).toEqual(['k', 'bg']);
  localStorage.removeItem('securityKey');
  // `language` is gone here as well: writing 'bg' put the new value in memory and removed the old
  // one from the device.
  expect([storage.getItem('securityKey'), storage.getItem('language')]).toEqual([null, null]);
});

const refuse = () => {
  throw new DOMException('Access is denied', 'SecurityError');
};
const refusing = new Proxy({}, { get: () => refuse });
/**
 * Reading works here, but the trial `removeItem` throws, so this storage counts as blocked too.
 */
const readable = { ...refusing, length: 0, key: () => null, getItem: () => null, setItem: refuse, removeItem: refuse };

test.each([
  ['its storage', { get: refuse }],
  ['every call of its storage', { get: () => refusing }],
  ['every change of its storage', { get: () => readable }],
])('a browser that blocks %s gets one for the page', (_what, property) => {
  // A getter is needed because in the first case the mere access must throw. It must be
  // configurable, or `openStorage` couldn't replace it.
  Object.defineProperty(globalThis, 'localStorage', { configurable: true, ...property });
  expect(openStorage()).toBe(false);
  localStorage.setItem('language', 'bg');
  expect(localStorage.getItem('language')).toBe('bg');
});
