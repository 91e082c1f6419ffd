/*
 * Starts conversations with doctors in different ways: for a child, with a payment first, with a
 * plan, and with a step that loads late. The first three describe their way as a list of steps,
 * which `walk` goes through, back and through again. It stops at the last view, so the test itself
 * presses the button there and checks the conversation that opens.
 */
import type { Page } from '@playwright/test';
import type { Control } from './support/control';
import { expect, test } from './support/fixtures';
import { goBack, press, view, walkBack } from './support/steps';

/**
 * The second part names the button that leads on from the view.
 */
type Step = [view: string, goOn: string | RegExp];

/** Goes through all steps to the last view, back by single steps, and through them again. */
async function walk(page: Page, steps: Step[], isMobile: boolean): Promise<void> {
  const goOn = async (way: Step[]) => {
    for (const [index, [id, name]] of way.entries()) {
      await expect(view(page, id)).toBeVisible();
      // Views whose ids begin this way go on after a box is ticked. On the second pass, `check`
      // leaves a ticked box as it is.
      if (/^(confirm|verify)/.test(id)) await view(page, id).getByRole('checkbox').check();
      // The last view is just awaited. Of three steps, the first two are pressed, so nothing is
      // paid or begun here.
      if (index < way.length - 1) await press(page, id, name);
    }
  };
  const ids = steps.map(([id]) => id);
  await goOn(steps);
  // After going back, the patient must be able to ask as before.
  await walkBack(page, ids, isMobile);
  await goOn(steps);
}

/** Opens a doctor whom the patient doesn't know yet. Resolves with the id of the doctor's view. */
async function openNewDoctor(page: Page, control: Control, code: string): Promise<string> {
  await page.goto(control.openAddress(`/viewdoctor/x/${code}`));
  // The address is read after this button appears, when the doctor's view is open. "#abc" gives
  // the id "abc".
  await page.getByRole('button', { name: 'Ask a question' }).waitFor({ timeout: 40_000 });
  return page.evaluate(() => location.hash.slice(1));
}

/** Resolves with the patient's connection to a doctor. `name` is a part of the doctor's name. */
async function shareWith(control: Control, name: string) {
  const shares = await control.records('share');
  // A share without a doctor becomes a pair of quotes, which contains no name. Without a match the
  // result is undefined despite the mark, and the test for the child relies on that.
  return shares.find(({ associatedDoctor }) => JSON.stringify(associatedDoctor ?? '').includes(name))!;
}

const thread = (page: Page, name: RegExp) => view(page, 'doctor-thread').getByRole('heading', { name });

test('a doctor is asked for the child', async ({ page, control, isMobile }) => {
  test.slow();
  // Makes the doctor unknown to the patient again, and must come before the doctor's page is
  // opened.
  await control.removeRecord('share', (await shareWith(control, 'Martin'))._id);
  const doctor = await openNewDoctor(page, control, 'MARTIN');
  const way: Step[] = [
    [doctor, 'Ask a question'],
    ['select-patient', /Sofie/],
    ['ask-doctor-help', 'I got it'],
  ];
  await walk(page, way, isMobile);
  await press(page, 'ask-doctor-help', 'I got it');
  await expect(thread(page, /Paul Martin/)).toBeVisible();
  // Before the first message, nothing may be shared with the doctor.
  expect(await shareWith(control, 'Martin')).toBeUndefined();
  await view(page, 'doctor-thread').getByRole('textbox').fill('Her knee hurts');
  await view(page, 'doctor-thread').getByRole('button', { name: 'Send', exact: true }).click();
  // The share appears some time after the press, so it is looked up again until it names the
  // child.
  await expect
    .poll(() => shareWith(control, 'Martin'))
    .toMatchObject({ childId: expect.any(String), firstName: 'Sofie' });
  await page.goBack();
  await expect(view(page, doctor)).toBeVisible();
});

test('a doctor who is paid first, and only talks with patients whom they have seen', async ({
  page,
  control,
  isMobile,
}) => {
  test.slow();
  // Sets up the doctor's terms before the page asks for them.
  await control.change({ customData: { consultationEndTime: 86_400_000, patientVoucher: null } });
  const doctor = await openNewDoctor(page, control, 'KOLEVA');
  await walk(
    page,
    [
      [doctor, 'Ask a question'],
      ['select-patient', /Martha/],
      ['doctor-prepayment-help', 'Continue'],
      ['doctor-followup-period', 'Continue'],
      ['confirm-visited-doctor', 'Continue'],
      ['pay-consultation', 'Pay with card'],
    ],
    isMobile,
  );
  const opening = page.waitForEvent('popup');
  await press(page, 'pay-consultation', 'Pay with card');
  const provider = await opening;
  await provider.getByRole('button', { name: 'Pay' }).click();
  await expect(thread(page, /Maria Koleva/)).toBeVisible();
  await expect(view(page, 'doctor-thread')).toContainText("You've paid €70");
  // The way back must lead to the doctor's page, where the patient began.
  await goBack(page, 'doctor-thread');
  await expect(view(page, doctor)).toBeVisible();
});

test('a plan of a doctor who decides about it', async ({ page, control, openHome, isMobile }) => {
  test.slow();
  const share = await shareWith(control, 'Weber');
  const associatedDoctor = share.associatedDoctor as { doctorSubscriptionSetting: object };
  // Copies the settings and changes one of them, so that the doctor's other data stay as they
  // were. The running plan is removed below, so that "Subscribe" is offered.
  const doctorSubscriptionSetting = { ...associatedDoctor.doctorSubscriptionSetting, approveSubscription: true };
  await control.changeRecord('share', share._id, {
    currentSubscription: null,
    associatedDoctor: { ...associatedDoctor, doctorSubscriptionSetting },
  });
  await openHome(page, { hash: '#tabstrip-profile' });
  await page.locator('#profile-my-doctors').click();
  // The same button can also be in a view that is hidden, so the visible ones are sorted out
  // before the first is taken.
  await page
    .getByRole('button', { name: /Anna Weber/ })
    .locator('visible=true')
    .first()
    .click();
  await page.getByRole('button', { name: 'Subscribe' }).waitFor();
  // The id of this view is read from the address, because the way back must end there.
  const doctor = await page.evaluate(() => location.hash.slice(1));
  await walk(
    page,
    [
      [doctor, 'Subscribe'],
      ['doctor-subscription-help', 'Continue'],
      ['verify-subscription', 'Continue'],
      ['pay-subscription', 'Pay with card'],
    ],
    isMobile,
  );
  const opening = page.waitForEvent('popup');
  await press(page, 'pay-subscription', 'Pay with card');
  const provider = await opening;
  await provider.getByRole('button', { name: 'Pay' }).click();
  await expect(thread(page, /Anna Weber/)).toBeVisible();
  await expect(view(page, 'doctor-thread')).toContainText('Your subscription has begun');
});

test('who goes back before the first step has come isn’t taken to it, and can ask another doctor', async ({
  page,
  openHome,
  isMobile,
}) => {
  test.skip(!isMobile, 'the size of the page makes no difference');
  // The function given to the promise runs at once, so the real `resolve` is in place before
  // anything calls this.
  let letCodeCome = () => {};
  const codeComes = new Promise<void>((resolve) => {
    letCodeCome = resolve;
  });
  const asked = page.waitForRequest(/new-message-flow/);
  // Holds each matching request until `letCodeCome` is called. After that, requests pass without
  // waiting.
  await page.route(/new-message-flow/, (route) => codeComes.then(() => route.continue()));
  await openHome(page);
  await page.getByRole('button', { name: 'Browse all' }).click();
  // Reads the name before the press, while the doctor's view is still shown, and returns it for
  // the comparison at the end.
  const ask = async (index: number) => {
    await view(page, 'find-doctor').locator('li button').nth(index).click();
    const name = await view(page, 'found-verified-doctor').getByRole('heading', { level: 2 }).first().innerText();
    await press(page, 'found-verified-doctor', 'Ask a question');
    return name;
  };
  await ask(0);
  // Makes sure that the code was asked for and is being held. Otherwise the step back could come
  // before the loading had begun.
  await asked;
  const dots = page.getByRole('status', { name: 'Loading' });
  await expect(dots).toBeVisible();
  await page.goBack();
  await expect(view(page, 'find-doctor')).toBeVisible();
  await expect(dots).toBeHidden();
  // The code arrives after the patient has left. The next question must then show the second
  // doctor's name, and one step back must lead to that doctor, with no step of the first between.
  letCodeCome();
  const name = await ask(1);
  await expect(view(page, 'select-patient')).toContainText(name);
  await page.goBack();
  await expect(view(page, 'found-verified-doctor')).toBeVisible();
});
