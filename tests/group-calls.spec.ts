/*
 * Holds video calls between several pages and checks that sound and pictures really arrive, also
 * after a participant, a connection or the server was gone for a while. `openGroup` provides a
 * page for each member, `join` takes it into the call, and `heardBy` and `framesOf` measure what
 * arrives there. These values are polled, because connections take time to form and to recover.
 * The last test runs a server of its own, so that it can stop and restart it.
 */
import type { AddressInfo } from 'node:net';
import { fileURLToPath } from 'node:url';
import type { Page } from '@playwright/test';
import { start } from '../service/start';
import { World } from '../service/world';
import { hasDeviceOn, pictureCount, watchNetwork } from './support/calls';
import { expect, test } from './support/fixtures';
import { framesOf, heardBy, join, type Member, openGroup } from './support/group-call';

test.skip(({ isMobile }) => isMobile, 'The size of the page makes no difference.');
// Slow, because several pages send and show videos at once.
test.slow();
// Closes all pages, because their calls would continue during the next test.
test.afterEach(({ browser }) => Promise.all(browser.contexts().map((context) => context.close())));
const SLOW = { timeout: 60_000 };

const call = (page: Page) => page.locator('#video-call');
/**
 * The list is there for choosing whom to see large. With only one other participant left, it has
 * no buttons.
 */
const others = (page: Page) => call(page).getByRole('list', { name: 'In the call' }).getByRole('button');

/** Expects that the page shows and plays both other participants. */
async function expectBoth(page: Page) {
  await expect.poll(() => heardBy(page), SLOW).toBe(2);
  for (const video of ['.other-video', '.third-video video'])
    await expect.poll(() => framesOf(call(page).locator(video)), SLOW).toBeGreaterThan(3);
}

test('three see and hear each other; one leaves and comes back, another loses the line', async ({
  browser,
  baseURL,
}) => {
  const [anna, boris, clara] = await openGroup(browser, baseURL!, ['Anna', 'Boris', 'Clara']);
  await join(anna!.page);
  await expect(call(anna!.page).getByText('Waiting for the call to start...')).toBeVisible();
  await join(boris!.page);
  await join(clara!.page);
  for (const { page } of [anna!, boris!, clara!]) await expectBoth(page);

  // Starts below any possible count, so the first look reports new pictures even if there are
  // none. To get `false`, a second look is needed: from -1 to 40 is true, from 40 to 40 is false.
  let pictures = -1;
  /** Resolves with whether new pictures have arrived since the last call, a second ago. */
  const arrives = async () => {
    const before = pictures;
    pictures = await pictureCount(anna!.page);
    return pictures > before;
  };
  // The comparison needs a fixed pause. With the shorter default intervals, two looks could fall
  // between two pictures and report a standstill that isn't there.
  const eachSecond = { ...SLOW, intervals: [1000] };
  await anna!.page.getByRole('button', { name: 'Chat', exact: true }).click();
  // While the chat covers the call, no pictures should arrive. They must come again on return.
  await expect.poll(arrives, eachSecond).toBe(false);
  await anna!.page.locator('.return-to-call').click();
  await expect.poll(arrives, eachSecond).toBe(true);

  // The button is found by the initial on it. Clara becomes the large picture, so what happens to
  // her camera can be read there.
  await others(anna!.page)
    .filter({ has: anna!.page.getByText('C', { exact: true }) })
    .click();
  await expect(call(anna!.page).locator('.speaker')).toHaveText('Clara');
  await call(clara!.page).getByRole('button', { name: 'Disable video' }).click();
  await expect(call(anna!.page).getByText('Camera off')).toBeVisible();

  await call(clara!.page).getByRole('button', { name: 'Leave call' }).click();
  await clara!.page.getByRole('button', { name: 'OK', exact: true }).click();
  await expect(call(clara!.page)).toBeHidden();
  // Leaving must also release the camera and the microphone, not just hide the call.
  expect(await hasDeviceOn(clara!.page)).toBe(false);
  await expect(call(anna!.page).getByText('Left the call')).toBeVisible();
  await expect(others(anna!.page)).toHaveCount(0);
  await join(clara!.page);
  await expectBoth(clara!.page);

  // The line is mended at once and nobody presses anything, so the pages have to restore the call
  // by themselves.
  await boris!.line.cut();
  boris!.line.mend();
  for (const { page } of [anna!, boris!, clara!]) await expectBoth(page);
});

test('sound and picture of one are lost: each reads it, and all is well again by itself', async ({
  browser,
  baseURL,
}) => {
  const [anna, boris, clara] = await openGroup(browser, baseURL!, ['Anna', 'Boris', 'Clara']);
  const network = await watchNetwork(boris!.page);
  for (const { page } of [anna!, boris!, clara!]) await join(page);
  for (const { page } of [anna!, boris!, clara!]) await expectBoth(page);
  await others(anna!.page)
    .filter({ has: anna!.page.getByText('B', { exact: true }) })
    .click();
  await expect(call(anna!.page).locator('.speaker')).toHaveText('Boris');

  await network.cutMedia();
  // Both messages are awaited side by side, so neither has to last until the other has appeared.
  await Promise.all([
    expect(call(boris!.page).getByText('Reconnecting...')).toBeVisible(SLOW),
    expect(call(anna!.page).getByText('Connecting...', { exact: true })).toBeVisible(SLOW),
  ]);
  await network.mend();
  for (const { page } of [anna!, boris!]) await expectBoth(page);
});

test('who joins with a second device goes on there', async ({ browser, baseURL }) => {
  const [anna, boris] = await openGroup(browser, baseURL!, ['Anna', 'Boris']);
  for (const { page } of [anna!, boris!]) await join(page);
  await expect.poll(() => heardBy(anna!.page), SLOW).toBe(1);
  // A new context shares no cookies or storage with the first one. The device is taken for Boris
  // by his address alone.
  const device = await (await browser.newContext({ baseURL })).newPage();
  await device.goto(boris!.address, { waitUntil: 'commit' });
  await join(device);
  await expect(boris!.page.getByText('It goes on there.')).toBeVisible(SLOW);
  await expect(call(boris!.page)).toBeHidden();
  for (const page of [anna!.page, device]) {
    // Anna must hear exactly one other: Boris's first device may not remain in the call beside the
    // second.
    await expect.poll(() => heardBy(page), SLOW).toBe(1);
    await expect.poll(() => framesOf(call(page).locator('.other-video')), SLOW).toBeGreaterThan(3);
  }
});

test('the call goes on after the server has restarted', async ({ browser }) => {
  // The world is created apart from the service and handed to both starts, so the group and its
  // members outlast the restart.
  const world = new World();
  const dist = fileURLToPath(new URL('../dist/', import.meta.url));
  const host = '127.0.0.1';
  // With port 0 the system picks a free port. The second start must use that same port, because
  // the open pages keep calling the old address.
  let service = await start({ port: 0, host, dist, world });
  const { port } = service.server.address() as AddressInfo;
  const [anna, boris] = await openGroup(browser, `http://${host}:${port}/`, ['Anna', 'Boris']);
  await join(anna!.page);
  await join(boris!.page);
  const expectOther = async ({ page }: Member) => {
    await expect.poll(() => heardBy(page), SLOW).toBe(1);
    await expect.poll(() => framesOf(call(page).locator('.other-video')), SLOW).toBeGreaterThan(3);
  };
  await expectOther(anna!);
  await expectOther(boris!);

  await service.close();
  await expect(call(anna!.page).getByText('Your connection is lost. Reconnecting...')).toBeVisible();
  service = await start({ port, host, dist, world });
  await expectOther(anna!);
  await expectOther(boris!);
  await service.close();
});
