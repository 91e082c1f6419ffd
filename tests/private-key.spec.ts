import { expect, test } from './support/fixtures';
import { openSignIn } from './support/sign-in-page';

test.skip(({ isMobile }) => isMobile, 'the size of the page makes no difference');

test('the private key is in no address, report or log, and lies nowhere in plain text', async ({ page, patient }) => {
  const { privateKey } = patient.securityKey;
  const said: string[] = [];
  page.on('console', (message) => said.push(message.text()));
  page.on('request', (request) => {
    said.push(request.url());
    // The key table is where it lives.
    if (!request.url().endsWith('/identity')) said.push(request.postData() ?? '');
  });
  await openSignIn(page);
  await page.getByLabel('Continue with email').fill(patient.email);
  await page.keyboard.press('Enter');
  await page.getByRole('textbox', { name: 'Password' }).fill(patient.password);
  await page.keyboard.press('Enter');
  await page.waitForFunction(() => (window as unknown as { vemo?: { id?: string } }).vemo?.id);
  const report = page.waitForRequest('**/trackClientError');
  await page.evaluate((key) => {
    setTimeout(() => {
      throw new Error(`Could not open a record with ${key}`);
    });
  }, privateKey);
  expect((await report).postData()).toContain('Could not open a record with');

  const kept = await page.evaluate(async () => {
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
  });
  expect(kept).toContain(patient.id);
  expect(kept).not.toContain(privateKey);
  expect(said.filter((text) => text.includes(privateKey))).toEqual([]);
});
