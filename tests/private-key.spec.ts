/*
 * Signs a patient in while collecting console messages and the addresses and bodies of requests,
 * then provokes a page error whose text contains the private key. Afterwards it reads cookies,
 * both web storages and the IndexedDB databases, and expects the key in none of these places.
 */
import { expect, test } from './support/fixtures';
import { openSignIn, signIn, untilHome } from './support/sign-in-page';

test.skip(({ isMobile }) => isMobile, 'the size of the page makes no difference');

test('the private key is in no address, report or log, and lies nowhere in plain text', async ({ page, patient }) => {
  const { privateKey } = patient.securityKey;
  const said: string[] = [];
  page.on('console', (message) => said.push(message.text()));
  page.on('request', (request) => {
    said.push(request.url());
    // Only the key table may receive the private key.
    if (!request.url().endsWith('/identity')) said.push(request.postData() ?? '');
  });
  await openSignIn(page);
  await signIn(page, patient);
  await untilHome(page);
  const error = 'Could not open a record with';
  // The wait starts before the error is thrown, because a report sent earlier would be missed.
  const report = page.waitForRequest((request) => Boolean(request.postData()?.includes(error)));
  await page.evaluate((text) => {
    // Thrown from a timer, the error is uncaught in the page instead of rejecting `evaluate` in
    // the test.
    setTimeout(() => {
      throw new Error(text);
    });
  }, `${error} ${privateKey}`);
  expect((await report).url()).toContain('trackClientError');

  const readKept = async () => {
    const answer = <Value>(request: IDBRequest<Value>) =>
      new Promise<Value>((resolve, reject) => {
        request.onsuccess = () => resolve(request.result);
        request.onerror = () => reject(request.error);
      });
    const found: unknown[] = [document.cookie, { ...localStorage }, { ...sessionStorage }];
    for (const { name } of await indexedDB.databases()) {
      const database = await answer(indexedDB.open(name!));
      for (const store of database.objectStoreNames)
        found.push(await answer(database.transaction(store).objectStore(store).getAll()));
      database.close();
    }
    return JSON.stringify(found);
  };
  // Finding the patient's id first proves that data was stored and that `readKept` sees it;
  // otherwise the next check could pass on empty storage.
  await expect.poll(() => page.evaluate(readKept)).toContain(patient.id);
  expect(await page.evaluate(readKept)).not.toContain(privateKey);
  expect(said.filter((text) => text.includes(privateKey))).toEqual([]);
});
