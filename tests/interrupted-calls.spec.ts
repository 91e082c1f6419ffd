/*
 * Holds a video call between a patient and a doctor in real pages and takes something away in the
 * middle of it. Each loss knows how to cause it, which text the patient must then read, and how to
 * mend it. The losses of one version run one after another in the same call, so each starts from
 * the state that the one before has left. When mending replaces a page, the new one takes its
 * place in the scene, and after each step both sides must have sound and picture again.
 */
import type { Browser, Page } from '@playwright/test';
import { expectMedia, openDoctor, watchCalls, watchNetwork } from './support/calls';
import type { Control } from './support/control';
import { expect, test } from './support/fixtures';

test.skip(({ isMobile }) => isMobile, 'The size of the page makes no difference.');
// Slow, because several pages send and show videos at once.
test.slow();

/**
 * What a loss has to work with. Mending can replace `page` and `doctor`, so a loss must use the
 * scene it is given and not hold on to pages of an earlier one.
 */
interface Scene {
  browser: Browser;
  control: Control;
  /** page of the patient */
  page: Page;
  doctor: Page;
  network: Awaited<ReturnType<typeof watchNetwork>>;
}

interface Loss {
  what: string;
  version: 1 | 2;
  lose(scene: Scene): Promise<unknown>;
  /** text on the page that has lost something */
  reads: string;
  /** Restores what was lost. Resolves with the pages that replace lost ones, if any. */
  mend(scene: Scene): Promise<unknown>;
}

const join = (page: Page) => page.locator('.join-call').getByRole('button', { name: 'Start video call' }).click();

async function openConversation(page: Page, control: Control): Promise<void> {
  await watchCalls(page);
  // Waits only until the reply begins to arrive; the click below waits for its row by itself.
  await page.goto(control.openAddress('/m/?desktop=1#tabstrip-messages'), { waitUntil: 'commit' });
  await page.locator('#tabstrip-messages .thread-row').filter({ hasText: 'Dr. Anna Weber' }).first().click();
}

/**
 * A new context shares neither cookies nor storage with the first page, so it behaves like another
 * device. The address from the same `control` makes it the same patient's.
 */
const joinElsewhere = async ({ browser, control }: Scene, baseURL: string) => {
  const page = await (await browser.newContext({ baseURL })).newPage();
  await openConversation(page, control);
  await join(page);
  return page;
};

/**
 * Carries the new page from `lose` to `mend`. It can't join the scene earlier, because the notice
 * must first be read on the old device.
 */
let second: Page;
const secondDevice = (version: 1 | 2): Loss => ({
  what: 'the call, to a second device',
  version,
  async lose(scene) {
    second = await joinElsewhere(scene, new URL(scene.page.url()).origin);
  },
  reads: 'You have joined this call on another device. It goes on there.',
  async mend({ page }) {
    await page.getByRole('button', { name: 'OK', exact: true }).click();
    await expect(page.locator('#video-call')).toBeHidden();
    // The second device is the patient's page from now on, for the check of sound and picture and
    // for any later loss.
    return { page: second };
  },
});

const losses: Loss[] = [
  {
    what: 'sound and picture',
    version: 2,
    lose: ({ network }) => network.cutMedia(),
    reads: 'Reconnecting...',
    mend: ({ network }) => network.mend(),
  },
  {
    what: 'the microphone',
    version: 1,
    lose: ({ page }) =>
      page.evaluate(() => {
        const { tracks } = window as unknown as { tracks: MediaStreamTrack[] };
        const microphone = tracks.find(({ kind }) => kind === 'audio')!;
        // A track that is stopped by a script fires no `ended` event, so the event is sent by
        // hand, as the browser does when a device is pulled out.
        microphone.stop();
        microphone.dispatchEvent(new Event('ended'));
      }),
    reads: 'Your microphone was disconnected and nobody can hear you. Connect it and unmute it again.',
    // Closing the notice isn't enough: the patient has to unmute before the doctor can hear
    // anything again.
    async mend({ page }) {
      await page.getByRole('button', { name: 'OK', exact: true }).click();
      await page.getByRole('button', { name: 'Unmute' }).click();
    },
  },
  {
    what: 'the page, which is loaded anew, and once more',
    version: 2,
    async lose({ page }) {
      await page.reload();
      // Lets the first reload get as far as offering the call. Otherwise the second would merely
      // interrupt it.
      await expect(page.locator('.join-call')).toBeVisible();
      await page.reload();
    },
    reads: 'Dr. Anna Weber is calling...',
    mend: ({ page }) => join(page),
  },
  {
    what: 'the doctor, whose browser has crashed',
    version: 1,
    lose: ({ doctor }) => doctor.close(),
    reads: 'Reconnecting...',
    // The closed page can't come back, so the doctor starts a new call. The patient's page has to
    // connect to it without another click, and the result of `openDoctor` puts the new doctor into
    // the scene.
    async mend({ browser, control, page }) {
      const [call] = await control.doctorWrites({ kind: 'call', fields: { version: 1 } });
      await expect(page.getByText('There is a new call. Connecting...')).toBeVisible();
      return openDoctor(browser, call!);
    },
  },
  secondDevice(1),
  secondDevice(2),
];

for (const version of [1, 2] as const)
  test(`what a patient can lose in the middle of a call, version ${version}`, async ({ browser, control, page }) => {
    const network = await watchNetwork(page);
    const [call] = await control.doctorWrites({ kind: 'call', fields: { version }, isSilent: true });
    await openConversation(page, control);
    await join(page);
    const { doctor } = await openDoctor(browser, call!);
    let scene: Scene = { browser, control, page, doctor, network };
    // Both sides must have sound and picture before anything is taken away, or a call that never
    // worked would look like a loss.
    await Promise.all([expectMedia(page), expectMedia(doctor)]);
    for (const { lose, mend, reads, what } of losses.filter((loss) => loss.version === version))
      await test.step(what, async () => {
        await lose(scene);
        await expect(scene.page.getByText(reads)).toBeVisible();
        // Most repairs bring no new page; spreading undefined or an object without matching keys
        // leaves the scene's pages as they were.
        scene = { ...scene, ...((await mend(scene)) as Partial<Scene> | undefined) };
        await Promise.all([expectMedia(scene.page), expectMedia(scene.doctor)]);
      });
  });
