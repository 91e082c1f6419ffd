/*
 * Measures how long a patient waits for the doctor's picture after answering a call, and how much
 * processor time a call of four takes. For the first, a script placed in the page before the
 * application notes the time of each step, and the fastest of several calls is held against the
 * goal. For the second, the processor time of the page processes is read before and after a fixed
 * span, in three situations one after another. Those shares are only printed, with no limit to
 * fail.
 */
import type { Browser, Page } from '@playwright/test';
import { application } from '../support/addresses';
import { quickBrowser } from '../support/browser';
import { openDoctor } from '../support/calls';
import { expect, test } from '../support/fixtures';
import { heardBy, join, openGroup } from '../support/group-call';

/** Highest number of milliseconds from the press on "Start video call" to the doctor's first picture. */
const GOAL = 1500;
const CALLS = 3;
const SECONDS = 10;

test.use({
  baseURL: application.url,
  trace: 'off',
  // Gives the simulated camera its full frame rate, as a real one has it.
  launchOptions: { ...quickBrowser, args: quickBrowser.args.map((arg) => arg.replace('=fps=5', '')) },
});
test.describe.configure({ timeout: 240_000 });

/** Runs in the page. Marks the time at which each step of joining a call is done. */
function noteSteps(): void {
  // Keeps only the first mark of each name, as a step can occur again during a call.
  const mark = (name: string) => performance.getEntriesByName(name).length || performance.mark(name);
  const { mediaDevices } = navigator;
  const open = mediaDevices.getUserMedia.bind(mediaDevices);
  // The request for camera and microphone shows that the code for calls is running; the stream
  // shows that the devices are ready. The wrapper has to be in place before the application asks.
  mediaDevices.getUserMedia = async (wishes) => {
    mark('code');
    const stream = await open(wishes);
    mark('devices');
    return stream;
  };
  const Native = RTCPeerConnection;
  globalThis.RTCPeerConnection = class extends Native {
    constructor(configuration?: RTCConfiguration) {
      super(configuration);
      // The signalling state also changes when only the own description is set, so the mark waits
      // until the other side's is there.
      this.addEventListener('signalingstatechange', () => this.remoteDescription && mark('agreement'));
      this.addEventListener('connectionstatechange', () => this.connectionState === 'connected' && mark('connection'));
    }
  };
  // Listens in the capture phase, before the application's own handlers run. Each click is marked,
  // so the last one before the picture is the answer to the call.
  addEventListener('click', () => performance.mark('answer'), true);
  const look = () => {
    const video = document.querySelector<HTMLVideoElement>('.other-video');
    // An element that is visible but has no decoded frame yet doesn't count as a picture.
    if (video?.checkVisibility() && video.getVideoPlaybackQuality().totalVideoFrames) mark('picture');
    else requestAnimationFrame(look);
  };
  look();
}

for (const version of [1, 2] as const)
  test(`answer to a call, version ${version}`, async ({ browser, control, openHome, page }) => {
    const calls: { name: string; time: number }[][] = [];
    for (let count = 0; count < CALLS; count++) {
      // The first call uses the page of the test, the later ones a new page in the same context.
      const one = count ? await page.context().newPage() : page;
      await one.addInitScript(noteSteps);
      await openHome(one, { hash: '#tabstrip-messages' });
      const [message] = await control.doctorWrites({ kind: 'call', fields: { version }, isSilent: true });
      await one.locator('#tabstrip-messages .thread-row').filter({ hasText: 'Dr. Anna Weber' }).first().click();
      const { doctor } = await openDoctor(browser, message!);
      // State 4 means that the doctor's own video has enough data to play, so the start of that
      // camera isn't counted as waiting time.
      await expect(doctor.locator('#own')).toHaveJSProperty('readyState', 4);
      // Waits as long as somebody needs to read who is calling. Meanwhile, the application can prepare the call.
      await one.waitForTimeout(2000);
      await one.locator('.join-call').getByRole('button', { name: 'Start video call' }).click();
      await one.waitForFunction(() => performance.getEntriesByName('picture').length, undefined, { timeout: 60_000 });
      calls.push(
        await one.evaluate(() => {
          const names = ['code', 'devices', 'agreement', 'connection', 'picture'];
          const marks = performance.getEntriesByType('mark');
          const start = marks.findLast(({ name }) => name === 'answer')!.startTime;
          return names.map((name) => ({
            name,
            time: marks.find((mark) => mark.name === name)!.startTime - start,
          }));
        }),
      );
      await one.close();
      await doctor.context().close();
    }
    // The fastest call counts, because other work on the machine only makes calls slower.
    const best = calls.reduce((one, other) => (one.at(-1)!.time < other.at(-1)!.time ? one : other));
    const { time } = best.at(-1)!;
    const steps = best.map((step) => `${step.name} ${step.time.toFixed(0)}`).join(', ');
    console.log(
      `answer to the first picture, version ${version}: ${time.toFixed(0)} ms, at most ${GOAL} ms (${steps})`,
    );
    expect(time).toBeLessThanOrEqual(GOAL);
  });

/** Resolves with the processor time in seconds that the pages' processes have used so far. */
async function workOf(browser: Browser): Promise<number> {
  const session = await browser.newBrowserCDPSession();
  const { processInfo } = await session.send('SystemInfo.getProcessInfo');
  await session.detach();
  // The sum grows as long as the processes live, so only the difference between two readings says
  // something.
  return processInfo.filter(({ type }) => type === 'renderer').reduce((sum, { cpuTime }) => sum + cpuTime, 0);
}

test('a call of four', async ({ browser, baseURL }) => {
  const members = await openGroup(browser, baseURL!, ['Anna', 'Boris', 'Clara', 'Dan']);
  const pages: Page[] = members.map(({ page }) => page);
  for (const page of pages) await join(page);
  // Each page must hear the other three before measuring begins, so that joining isn't part of the
  // result.
  for (const page of pages) await expect.poll(() => heardBy(page), { timeout: 60_000 }).toBe(3);
  const measure = async () => {
    const before = await workOf(browser);
    await pages[0]!.waitForTimeout(SECONDS * 1000);
    // Gives the share of one core for each page. If four pages use 8 seconds of processor time
    // within 10 seconds, that is 8 / 10 / 4 * 100, or 20 %.
    return (((await workOf(browser)) - before) / SECONDS / pages.length) * 100;
  };
  const inSight = await measure();
  for (const page of pages) await page.getByRole('button', { name: 'Chat', exact: true }).click();
  const elsewhere = await measure();
  for (const page of pages) {
    // Returns to the call first, as the button for the video belongs to its view. The last
    // measurement therefore differs from the first only by the cameras.
    await page.locator('.return-to-call').click();
    await page.getByRole('button', { name: 'Disable video' }).click();
  }
  const withoutCameras = await measure();
  const [whole, hidden, sound] = [inSight, elsewhere, withoutCameras].map((share) => `${share.toFixed(0)} %`);
  console.log(
    `a call of four: ${whole} of a core for each page, ${hidden} while the user is elsewhere, ${sound} without cameras`,
  );
});
