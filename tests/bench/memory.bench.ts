/*
 * Repeats the same tour through the application and fails if heap, nodes or listeners keep
 * growing. Each round opens and closes conversations, reminders, family members, vital signs and
 * pictures, and each fifth round adds a whole video call and then a measurement. The first
 * measurement is the baseline, and the last is compared with it. All rounds share one page, since
 * a reload would discard what has piled up, so each step has to close the views that it opened.
 */
import type { Browser, CDPSession, Page } from '@playwright/test';
import { application } from '../support/addresses';
import { openDoctor } from '../support/calls';
import { Control } from '../support/control';
import { expect, test } from '../support/fixtures';
import { yearsOfIllness } from './years-of-illness';

const ROUNDS = 20;
/** Number of rounds between two measurements of the memory. After the first ones, everything has been open once. */
const SETTLED = 5;
/** Highest ratio between the last measurement and the first. */
const GROWTH = 1.1;

test.use({ baseURL: application.url, trace: 'off' });

const open = (page: Page, section: string) => page.locator(`#sectionTabStrip [data-section=${section}]`).click();

/** Closes these views with their "Back" buttons. The one on top must come first. */
async function leave(page: Page, ...ids: string[]): Promise<void> {
  for (const id of ids) {
    await page.locator(`#${id} .back`).click();
    // Waits until the view is gone, because it would still cover the "Back" button of the view
    // below.
    await expect(page.locator(`#${id}`)).toBeHidden();
  }
}

async function use(page: Page, round: number): Promise<void> {
  await open(page, 'messages');
  const rows = page.locator('#tabstrip-messages .thread-row');
  // Rounds 1 to 5 open rows 1, 2, 3, 4 and 0, so each measurement follows the same set of
  // conversations.
  await rows.nth(round % 5).click();
  await expect(page.locator('#doctor-thread .message').last()).toBeVisible();
  await leave(page, 'doctor-thread');

  await open(page, 'condition');
  await page.locator('#tabstrip-condition-view .reminders ion-button').click();
  await expect(page.locator('#main-reminders-default .dose').first()).toBeVisible();
  await leave(page, 'main-reminders-default');

  await open(page, 'profile');
  const family = page.locator('#tabstrip-profile').getByRole('list', { name: 'Family' }).getByRole('button');
  // Switches to the second person and then back to the first, so that the round goes on with the
  // person it started with.
  for (const person of [1, 0]) {
    await family.nth(person).click();
    await expect(family.nth(person)).toHaveAttribute('aria-pressed', 'true');
  }
  await page.locator('#profile-vitals').click();
  await page.locator('ion-item:has(#pulseRateLabel)').click();
  // nth-child counts from 1, so the rounds take turns with the children 2 to 4: round 1 presses
  // the third.
  await page.locator(`#period-selector > :nth-child(${2 + (round % 3)})`).click();
  await expect(page.locator('#vital-details canvas')).toBeVisible();
  await leave(page, 'vital-details', 'tabstrip-profile-vitals');

  await page.locator('#profile-images').click();
  await page
    .locator('#tabstrip-profile-view-images img')
    .nth(round % 4)
    .click();
  await leave(page, 'view-image', 'tabstrip-profile-view-images');
}

/** Runs a whole call: the doctor calls, the patient sees them, and the doctor ends the call. */
async function call(browser: Browser, page: Page, control: Control): Promise<void> {
  await open(page, 'messages');
  const [message] = await control.doctorWrites({ kind: 'call', isSilent: true });
  await page.locator('#tabstrip-messages .thread-row').filter({ hasText: 'Dr. Anna Weber' }).first().click();
  await page.locator('.join-call').getByRole('button', { name: 'Start video call' }).click();
  const { doctor } = await openDoctor(browser, message!);
  // Goes on only when a frame of the other side's video has arrived. Without the element the value
  // is undefined, and before the first frame it is 0, and both keep it waiting.
  await page.waitForFunction(
    () => document.querySelector<HTMLVideoElement>('.other-video')?.getVideoPlaybackQuality().totalVideoFrames,
  );
  await doctor.getByRole('button', { name: 'End the call' }).click();
  await expect(page.locator('#video-call')).toBeHidden();
  await doctor.context().close();
  await leave(page, 'doctor-thread');
}

/** Resolves with the size of the heap and the numbers of nodes and listeners that are left after garbage collection. */
async function kept(browser: CDPSession): Promise<number[]> {
  // Collects first, so that the numbers contain only what something still refers to.
  await browser.send('HeapProfiler.collectGarbage');
  const { metrics } = await browser.send('Performance.getMetrics');
  return ['JSHeapUsedSize', 'Nodes', 'JSEventListeners'].map((name) => metrics.find((one) => one.name === name)!.value);
}

test('what is left of screens, conversations and calls', async ({ browser }) => {
  test.setTimeout(600_000);
  const control = await Control.start(new URL(application.url).origin, yearsOfIllness());
  const page = await browser.newPage({ viewport: { width: 1280, height: 800 } });
  await page.goto(control.openAddress('/m/?desktop=1#tabstrip-profile'));
  const session = await page.context().newCDPSession(page);
  await session.send('Performance.enable');
  const samples: number[][] = [];
  for (let round = 1; round <= ROUNDS; round++) {
    await use(page, round);
    // Skips the rest unless the round is a multiple of 5, so the calls and measurements come after
    // rounds 5, 10, 15 and 20.
    if (round % SETTLED) continue;
    await call(browser, page, control);
    // Measures on the same screen each time, as another screen would have other numbers of nodes
    // and listeners.
    await open(page, 'profile');
    samples.push(await kept(session));
  }
  const [before, after] = [samples[0]!, samples.at(-1)!];
  const inWords = ([bytes, elements, listeners]: number[]) =>
    `${(bytes! / 2 ** 20).toFixed(1)} MB, ${elements} elements and ${listeners} listeners`;
  console.log(
    `kept after ${SETTLED} rounds through the application: ${inWords(before)}; after ${ROUNDS}: ${inWords(after)}, at most ${GROWTH} times as much`,
  );
  // Soft checks report each of the three amounts even if an earlier one fails. With 1000 nodes at
  // first, up to 1100 may be left.
  for (const [index, amount] of after.entries()) expect.soft(amount / before[index]!).toBeLessThanOrEqual(GROWTH);
});
