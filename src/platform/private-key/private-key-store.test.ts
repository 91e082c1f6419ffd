// @vitest-environment happy-dom
import 'fake-indexeddb/auto';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { PrivateKeyStore, type UserPrivateData } from './private-key-store';

const ann: UserPrivateData = { id: 'local:1', vemoraUserId: '7', privateKey: 'SECRET', publicKey: 'PUBLIC' };
/**
 * Differs from ann in `vemoraUserId` alone, so a test that tells the two apart depends on that
 * field.
 */
const bob: UserPrivateData = { ...ann, vemoraUserId: '8' };

// Empties localStorage only. What a test leaves in the in-memory IndexedDB is still there for the
// next one.
beforeEach(() => localStorage.clear());
afterEach(() => {
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

/**
 * Each call stands for a fresh page load: a new store that shares localStorage and IndexedDB with
 * the earlier ones. Opening is awaited because `read` answers synchronously.
 */
async function openPage(): Promise<PrivateKeyStore> {
  const page = new PrivateKeyStore();
  await page.open();
  return page;
}

test('the next page reads what storage does not show', async () => {
  await (await openPage()).write(ann);

  expect(localStorage.getItem('securityKey')).not.toMatch(/SECRET|vemoraUserId/);
  expect((await openPage()).read()).toEqual(ann);
});

test('a record in plain text is taken over and encrypted', async () => {
  localStorage.setItem('securityKey', JSON.stringify(ann));

  // The id is the number 7 here but the text '7' in the record, and the two must still match.
  expect((await openPage()).read(7)).toEqual(ann);
  expect(localStorage.getItem('securityKey')).not.toContain('SECRET');
  expect((await openPage()).read()).toEqual(ann);
});

// Each `damage` runs after a valid record was written and before the next page opens. The text
// `null` is valid JSON without being a record, and the last case leaves the stored text intact but
// removes the database.
test.each<[string, () => unknown]>([
  ['nothing is stored', () => localStorage.clear()],
  ['the text is cut off', () => localStorage.setItem('securityKey', localStorage.getItem('securityKey')!.slice(0, 40))],
  ['the text is not ours', () => localStorage.setItem('securityKey', 'null')],
  ['plain text is broken', () => localStorage.setItem('securityKey', '{"privateKey":')],
  ['the browser lost its key', () => indexedDB.deleteDatabase('private-key')],
])('a record counts as missing when %s', async (_case, damage) => {
  await (await openPage()).write(ann);
  damage();
  expect((await openPage()).read()).toBeNull();
});

test('every private key that the page has had stays known, so that errors can be cleaned of it', async () => {
  await (await openPage()).write(ann);
  const page = new PrivateKeyStore();
  const known: string[][] = [];
  // Registered before `open`, so it runs only once the page is open, while the same call further
  // down runs at once. The copy keeps the first snapshot at ['SECRET'] when `held` later grows to
  // two keys.
  page.whenOpen(() => known.push([...page.held]));
  expect(known).toEqual([]);
  await page.open();
  page.clear();
  await page.write({ ...bob, privateKey: 'SECRET-2' });
  page.whenOpen(() => known.push([...page.held]));
  expect(known).toEqual([['SECRET'], ['SECRET', 'SECRET-2']]);
});

test('whoever can’t read the record of another window leaves it there', async () => {
  // This page opens while storage is still empty, so it never reads ann's record, and its `clear`
  // must not remove it.
  const late = await openPage();
  await (await openPage()).write(ann);
  late.clear();
  expect((await openPage()).read()).toEqual(ann);
});

test("another user's record counts as missing", async () => {
  const page = await openPage();
  await page.write(ann);
  expect(page.read('8')).toBeNull();
});

test('other tabs follow a sign-out at once, a sign-in with its event, and one that they have missed when they are back', async () => {
  const [tab, other] = [await openPage(), await openPage()];
  const told: unknown[] = [];
  other.onChange = () => told.push(other.read()?.vemoraUserId);
  await tab.write(ann);
  // Browsers raise `storage` only in the other windows, and both stores share one window here, so
  // the test raises it by hand. The change is handled asynchronously, hence the polling.
  dispatchEvent(new StorageEvent('storage', { key: 'securityKey' }));
  await expect.poll(() => told).toEqual(['7']);

  tab.clear();
  expect(other.read()).toBeNull();

  await tab.write(bob);
  // No `storage` event announced bob's sign-in. `persisted` marks a page that returns from the
  // back/forward cache, which makes the store look again. The list ['7', '8'] also shows that the
  // sign-out in between added no entry.
  dispatchEvent(Object.assign(new Event('pageshow'), { persisted: true }));
  await expect.poll(() => told).toEqual(['7', '8']);
});

/** Fakes the plugin for a phone's protected storage. Returns what is stored there. */
function insideThePhone(refuses = false): Map<string, string> {
  // Lives outside the class, so every plugin object that the pages create sees the same entries,
  // as after a restart of the application.
  const kept = new Map<string, string>();
  class SecureStorage {
    constructor(ready: () => void, failed: (error: Error) => void) {
      queueMicrotask(refuses ? () => failed(new Error('Device is not secure')) : ready);
    }
    get = (done: (text: string) => void, failed: () => void, key: string) =>
      kept.has(key) ? done(kept.get(key)!) : failed();
    set = (done: () => void, _failed: () => void, key: string, text: string) => {
      kept.set(key, text);
      done();
    };
  }
  vi.stubGlobal('cordova', { plugins: { SecureStorage } });
  // Nothing raises `deviceready` here, so any listener added to `document` is called in a
  // microtask, whatever its event. `restoreAllMocks` undoes this after the test.
  vi.spyOn(document, 'addEventListener').mockImplementation((_event, ready) => queueMicrotask(ready as () => void));
  return kept;
}

test('only the protected place of a phone opens what the phone has stored', async () => {
  const kept = insideThePhone();
  await (await openPage()).write(ann);
  expect((await openPage()).read()).toEqual(ann);
  // The record in localStorage stays untouched. Losing the entries of the protected place is
  // enough to make it count as missing.
  kept.clear();
  expect((await openPage()).read()).toBeNull();
});

test('a phone that refuses its protected place keeps the record as a browser does', async () => {
  insideThePhone(true);
  await (await openPage()).write(ann);
  expect(localStorage.getItem('securityKey')).not.toContain('SECRET');
  expect((await openPage()).read()).toEqual(ann);
});

test('a private window that keeps no keys still hands the record to the next page', async () => {
  // `open` throws directly instead of reporting through its request, so the failure arrives before
  // there is any request to listen to.
  vi.stubGlobal('indexedDB', {
    open: () => {
      throw new DOMException('', 'InvalidStateError');
    },
  });
  await (await openPage()).write(ann);

  expect(localStorage.getItem('securityKey')).not.toContain('SECRET');
  expect((await openPage()).read()).toEqual(ann);
});
