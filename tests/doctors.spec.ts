import type { Services } from '../src/shell/services';
import { expect, test } from './support/fixtures';

type Client = Pick<Services, 'shareService'>;

test('connections come from the device until there is something new, and then only that is read', async ({
  page,
  openHome,
  control,
  isMobile,
}) => {
  test.skip(isMobile, 'the size of the page makes no difference');
  const read = async () => {
    const client = await page.waitForFunction(() => {
      const { vemo } = window as unknown as { vemo?: { client: Client } };
      return vemo?.client.shareService;
    });
    const count = await client.evaluate(async (service) => (await service!.getShares()).length);
    return { count, requests: (await control.received('/api/v1/share/')).length };
  };
  const shares = await control.records('share');
  await openHome(page);
  expect(await read()).toEqual({ count: shares.length, requests: 1 });
  await page.reload();
  expect(await read()).toEqual({ count: shares.length, requests: 1 });
  await control.addRecord('share', { associatedDoctor: { doctorId: 'new' } });
  await page.reload();
  await expect.poll(read).toEqual({ count: shares.length + 1, requests: 2 });
  expect((await control.received('/api/v1/share/')).at(-1)!.url).toContain('/share/where/');
});
