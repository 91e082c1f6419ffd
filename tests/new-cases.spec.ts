/*
 * Sends new cases through the browser while requests are lost, delayed or overtaken by something
 * else. `openSpecialties`, `choose`, `addPhoto` and `payHalf` each go through a part of the way
 * and expect the view at which the part before them ends. `control` disturbs the service and shows
 * what it received and stored, so the tests compare the page with the service: a case must be
 * there once, with the choices made last.
 */
import { readFileSync } from 'node:fs';
import type { Page } from '@playwright/test';
import type { Share } from '../src/doctors';
import type { Control } from './support/control';
import { expect, test } from './support/fixtures';
import { onPhone, startOnPhone } from './support/phone-buttons';
import { goBack, press, view, walkBack } from './support/steps';

const photo = {
  name: 'arm.jpg',
  mimeType: 'image/jpeg',
  buffer: readFileSync(new URL('../service/demo/files/rash.jpg', import.meta.url)),
};

/**
 * A locator is looked up again at each use, so this may be called before the conversation is open.
 */
const thread = (page: Page) => view(page, 'doctor-thread');

/**
 * Needs the banner in sight and ends at the list of specialties, where `choose` goes on. `person`
 * is matched against the buttons of the patients.
 */
async function openSpecialties(page: Page, person: RegExp) {
  await view(page, 'send-case-banner').click();
  // A double press must open only one view, so that one step leads back.
  await view(page, 'send-case-help').getByRole('button', { name: 'Continue' }).dblclick({ delay: 40 });
  await press(page, 'select-patient', person);
  // Waits for the list itself, so that the next step doesn't act on a view that is still empty.
  await expect(view(page, 'select-specialty').getByText('15 specialties')).toBeVisible();
}

/**
 * The exact match keeps a name from also finding a longer text that contains it.
 */
async function choose(page: Page, specialty: string) {
  await view(page, 'select-specialty').getByText(specialty, { exact: true }).click();
  await press(page, 'select-specialty', 'Start consultation');
}

/** Selects an urgent answer and a promo code, and resolves with the page of the payment provider. */
async function payHalf(page: Page): Promise<Page> {
  await view(page, 'ask-payment').getByText('Urgent').click();
  await press(page, 'ask-payment', 'Add promo code');
  // The keys go to whatever has the focus, so this relies on the field for the code having it
  // after the press.
  await page.keyboard.type('HALF');
  await page.keyboard.press('Enter');
  // The waiting begins before the press. A window that opened earlier would be missed.
  const opening = page.waitForEvent('popup');
  // The amount is part of the button's name, so the press waits until the code counts: half of 31
  // is 15.50.
  await press(page, 'ask-payment', /Pay with card.*15.50/);
  return opening;
}

/**
 * `id` is the common end of two views: "close-image" leads through "select-close-image" and
 * "use-close-image". The function doesn't wait for the upload, so a test can go on while it is
 * under way.
 */
async function addPhoto(page: Page, id: string) {
  const chooser = page.waitForEvent('filechooser');
  await press(page, `select-${id}`, 'Add photo');
  await (await chooser).setFiles([photo]);
  await press(page, `use-${id}`, 'Use');
}

test('a case for a child, with photos, a promo code and another currency, on a line that is lost at every step', async ({
  page,
  control,
  openHome,
}) => {
  // Triples the time limit, because this test goes through the whole way and repeats several
  // steps.
  test.slow();
  /** Does something while the next request to `path` fails, and closes the message about it. */
  const lose = async (path: string, act: () => Promise<unknown>) => {
    // Set before the action, whose request would otherwise get through.
    await control.disturb(path, { drop: true });
    await act();
    await page.getByRole('alertdialog').getByRole('button', { name: 'OK', exact: true }).click();
    // The next call looks for a dialog again, so this one must be gone first.
    await expect(page.getByRole('alertdialog')).toBeHidden();
  };
  await openHome(page, { hash: '#tabstrip-messages' });
  // The first press on the banner fails. `openSpecialties` then presses it again, which shows that
  // the patient can simply retry.
  await lose('vemoraDoctorsData', () => view(page, 'send-case-banner').click());
  await openSpecialties(page, /Sofie/);
  await choose(page, 'Dermatology');
  await press(page, 'additional-question-askgender', 'Female');
  await view(page, 'additional-question-askbirthyear').getByRole('textbox').fill('2015');
  await page.keyboard.press('Enter');
  // The page has already moved on to the second photo when the upload of the first one fails. Two
  // steps back lead to the choice of the first photo again.
  await lose('saveImage', () => addPhoto(page, 'close-image'));
  await goBack(page, 'select-overview-image');
  await page.goBack();
  // Holds the upload for a second, so that the second photo is chosen while the first is still on
  // its way. Both must be in the case in the end, and the lost one must not be counted.
  await control.disturb('saveImage', { delay: 1000 });
  await addPhoto(page, 'close-image');
  await addPhoto(page, 'overview-image');
  await view(page, 'new-message').getByRole('textbox').fill('A red spot on her arm since Monday');
  await lose('getCasePrices', () => press(page, 'new-message', 'Next'));
  await press(page, 'new-message', 'Next');

  const price = view(page, 'ask-payment');
  await price.getByLabel('Currency').selectOption('EUR');
  await price.getByText('Urgent').click();
  await price.getByRole('button', { name: 'Add promo code' }).click();
  // Typed in small letters here, while the request below must carry "HALF".
  await page.keyboard.type('half');
  // Loses the check of the code. The second Enter sends the same text again, so the field must
  // keep both its text and the focus.
  await control.disturb('validatePromoCode', { drop: true });
  await page.keyboard.press('Enter');
  await expect(price.getByText('You are currently offline.')).toBeVisible();
  await page.keyboard.press('Enter');
  const pay = price.getByRole('button', { name: /Pay with card.*15.50/ });
  // The first attempt to send is lost. The same button must then work again.
  await lose('newMessage', () => pay.click());
  const opening = page.waitForEvent('popup');
  // A double press must send the case once. Together with the lost attempt, that makes the two
  // requests counted below.
  await pay.dblclick();
  const provider = await opening;
  await expect(provider.getByText('15.50')).toBeVisible();
  // The heading stays while the payment is open and goes once the provider's page has been paid,
  // without a reload by the test.
  await expect(thread(page).getByRole('heading', { name: 'Pending payment' })).toBeVisible();
  await provider.getByRole('button', { name: 'Pay' }).click();
  await expect(thread(page).getByRole('heading', { name: 'Pending payment' })).toBeHidden();

  const sent = await control.received('newMessage');
  expect(sent).toHaveLength(2);
  // The second request is the one that got through. It holds the full price of 31 along with the
  // code, although the button showed 15.50, and the year as a number, although it was typed as
  // text.
  const { caseData, images } = sent[1]!.body as { caseData: object; images: object[] };
  expect(images).toHaveLength(2);
  expect(caseData).toMatchObject({
    specialty: 4,
    additionalData: { askForMyself: false, sex: 2, birthYear: 2015 },
    profileVisible: false,
    promoCode: 'HALF',
    caseTransaction: { price: 31, currency: 'EUR' },
  });
  // One step back must lead to the list, and not into the steps of the new case.
  await page.goBack();
  await expect(view(page, 'send-case-banner')).toBeVisible();
});

/** Sends a case that the service stores. The reply is lost, and the page can't find out whether the case has
 *  arrived. */
async function loseCase(page: Page, control: Control, text: string) {
  await openSpecialties(page, /Martha/);
  await choose(page, 'Cardiology');
  await press(page, 'additional-question-askingfor', 'Myself');
  await view(page, 'new-message').getByRole('textbox').fill(text);
  await press(page, 'new-message', 'Next');
  // Both disturbances must be set before the press. The first lets the service store the case and
  // loses the reply; the second makes three questions about its whereabouts fail, so that later
  // ones are answered again.
  await control.disturb('newMessage', { after: true, drop: true });
  await control.disturb('message/where', { status: 504, times: 3 });
  await press(page, 'ask-payment', /Pay with card/);
  await page.getByRole('alertdialog').getByRole('button', { name: 'OK', exact: true }).click();
}

test('of the service’s many doctors, only the faces near what is in sight are asked for', async ({
  page,
  control,
  openHome,
}) => {
  await openHome(page, { hash: '#tabstrip-messages' });
  await view(page, 'send-case-banner').click();
  const doctors = view(page, 'send-case-help').getByRole('listitem');
  await expect(doctors.first().locator('img')).toBeVisible();
  // Counts anew at each call, because more faces are asked for after scrolling.
  const askedFor = async () => (await control.received('/avatar/')).length;
  // The limits follow the number of doctors: with 60 of them, at most 19 faces may be asked for at
  // first, and at most 29 after the jump to the end. Those passed over on the way must not be
  // loaded.
  expect(await askedFor()).toBeLessThan((await doctors.count()) / 3);
  await doctors.last().scrollIntoViewIfNeeded();
  // Waits until the last face is settled, with or without a picture. Otherwise the count could be
  // taken before its request was made.
  await expect(doctors.last().locator('.is-picture, .is-nobody')).toBeVisible();
  expect(await askedFor()).toBeLessThan((await doctors.count()) / 2);
});

test('a case that is corrected after a lost answer is there once, and opens', async ({
  page,
  control,
  openHome,
  isMobile,
}) => {
  test.skip(isMobile, 'the size of the page makes no difference');
  await openHome(page, { hash: '#tabstrip-messages' });
  // Leaves a stored case behind, of which the page knows nothing. The correction below is
  // therefore made to a case that has already arrived.
  await loseCase(page, control, 'My heart beets fast');
  await goBack(page, 'ask-payment');
  await view(page, 'new-message').getByRole('textbox').fill('My heart beats fast');
  await press(page, 'new-message', 'Next');
  await press(page, 'ask-payment', /Pay with card/);
  await expect(page.getByRole('alertdialog')).toContainText('What you sent first has arrived after all');
  // Whatever closes the message, the case must open. Otherwise the patient could send and pay for it again.
  await page.goBack();
  await page.getByRole('alertdialog').getByRole('button', { name: 'OK', exact: true }).click();
  // The conversation shows the first text with its mistake, because that is what the service
  // stored. The corrected text must not become a second case.
  await expect(thread(page).getByText('My heart beets fast')).toBeVisible();
  await expect(thread(page).getByRole('heading', { name: 'Pending payment' })).toBeVisible();
  // Sending the correction found the stored case instead of making another request, so the one
  // from `loseCase` remains the only one.
  expect(await control.received('newMessage')).toHaveLength(1);
  // The next case must begin with an empty text.
  await page.goBack();
  await openSpecialties(page, /Martha/);
  await choose(page, 'Cardiology');
  await press(page, 'additional-question-askingfor', 'Myself');
  await expect(view(page, 'new-message').getByRole('textbox')).toHaveValue('');
});

test('a case whose answer was lost is stored as it is paid, and shared as it was chosen last', async ({
  page,
  control,
  openHome,
  isMobile,
}) => {
  test.skip(isMobile, 'the size of the page makes no difference');
  await openHome(page, { hash: '#tabstrip-messages' });
  await loseCase(page, control, 'My heart beats fast');
  await goBack(page, 'ask-payment');
  // Changes the sharing after the case was stored. `payHalf` then adds the urgent answer and the
  // code, which the stored case doesn't have yet either.
  await view(page, 'new-message').locator('#shareInformation').getByRole('button').click();
  await page.getByLabel('Health data').selectOption('Do not share');
  await page.goBack();
  await press(page, 'new-message', 'Next');
  await expect((await payHalf(page)).getByText('15.50')).toBeVisible();
  // Just the cases that wait for payment count here. The first is taken out and the rest must be
  // empty, which proves that there is one.
  const [share, ...others] = (await control.records('share')).filter(({ waitPaymentCase }) => waitPaymentCase);
  expect(others).toEqual([]);
  // None of these choices was made when the case was first sent, so they show that the stored case
  // was brought up to date before the payment.
  expect(share).toMatchObject({ requestUrgent: true, promoCode: { code: 'HALF' }, dataVisibilityType: 3 });
});

// Makes three tests of one body. Each interrupts the sending in its own way, and all end with the
// same check of the list and the stored cases.
for (const meanwhile of ['steps back', 'an accepted call', 'the notice of a message on a phone'])
  test(`a case that is on its way is there once, and paid once, whatever comes between: ${meanwhile}`, async ({
    page,
    control,
    openHome,
    isMobile,
  }) => {
    const isNotice = meanwhile.startsWith('the notice');
    // The notice runs on the phone alone, the other two on the large page alone. On a phone,
    // "steps back" gives true against false and is skipped.
    test.skip(isMobile !== isNotice, 'the size of the page makes no difference');
    if (isNotice) {
      await startOnPhone(page, 'ios', control);
      await page.locator('#sectionTabStrip [data-section=messages]').click();
    } else await openHome(page, { hash: '#tabstrip-messages' });
    await openSpecialties(page, /Martha/);
    await choose(page, 'Cardiology');
    await press(page, 'additional-question-askingfor', 'Myself');
    await view(page, 'new-message').getByRole('textbox').fill('My heart beats fast');
    await press(page, 'new-message', 'Next');
    // Three seconds leave room for the interruption while "Sending..." is still shown.
    await control.disturb('newMessage', { delay: 3000 });
    await press(page, 'ask-payment', /Pay with card/);
    const sending = page.getByText('Sending...');
    await expect(sending).toBeVisible();
    if (meanwhile === 'steps back') {
      // Goes back two steps at once and then one more, without waiting for the case. When the
      // answer comes, the patient must still be taken to the conversation.
      await page.evaluate(() => history.go(-2));
      await page.goBack();
      await expect(thread(page).getByRole('heading', { name: 'Pending payment' })).toBeVisible();
      await page.goBack();
    } else {
      // The message is written first, because the notice needs its ids. A call reaches the page by
      // a push, the other by a press on the phone's notice.
      const [message] = await control.doctorWrites({ kind: isNotice ? undefined : 'call', isSilent: true });
      const notice = { type: 'message', shareId: message!.shareId, messageId: message!._id };
      if (isNotice) await onPhone(page, 'pressNotice', notice);
      else await control.push({ ...notice, acceptVideoCall: true });
      await expect(view(page, isNotice ? 'doctor-thread' : 'video-call')).toBeVisible();
      // The view that was opened must not stay covered by the sign of the sending.
      await expect(sending).toBeHidden();
      // Waits until the case is stored, because a patient who goes back earlier is led to the case.
      await expect.poll(async () => (await control.records('share')).some((share) => share.waitPaymentCase)).toBe(true);
      if (isNotice) await page.goBack();
      else {
        // Leaving a call asks for a confirmation, which the next press gives.
        await press(page, 'video-call', 'Leave call');
        await page.getByRole('button', { name: 'OK', exact: true }).click();
      }
    }
    // No step of the new case may be left, because the patient could pay there again.
    await expect(view(page, 'send-case-banner')).toBeVisible();
    // Looks at the service too, since a second case could be stored without showing in the list.
    expect((await control.records('share')).filter(({ waitPaymentCase }) => waitPaymentCase)).toHaveLength(1);
  });

test('a case for the mother offers her documents, and stores new ones with her', async ({
  page,
  control,
  openHome,
  isMobile,
}) => {
  test.skip(isMobile, 'the size of the page makes no difference');
  await openHome(page, { hash: '#tabstrip-messages' });
  await openSpecialties(page, /Ingrid/);
  await choose(page, 'Cardiology');
  await press(page, 'additional-question-askgender', 'Female');
  await view(page, 'additional-question-askbirthyear').getByRole('textbox').fill('1942');
  await page.keyboard.press('Enter');
  await expect(view(page, 'new-message').getByText('Ingrid')).toBeVisible();
  await press(page, 'new-message', 'Share from Images and documents');
  await expect(view(page, 'attach-image').getByText('Ingrid')).toBeVisible();
  const chooser = page.waitForEvent('filechooser');
  await press(page, 'attach-image', 'Add');
  await (await chooser).setFiles([photo]);
  await page.getByRole('button', { name: 'Use', exact: true }).click();
  // The picture in the message shows that the photo has been taken over, so the upload can be
  // looked up after it.
  await expect(view(page, 'new-message').locator('.attached img')).toHaveCount(1);
  const [upload] = await control.received('saveImage');
  // Skips the first member of the family and takes the second, the mother. The upload must carry
  // her id in its header, not the patient's.
  const [, mother] = (await control.records('profile'))[0]!.familyMembers as { _id: string; firstName: string }[];
  expect(upload!.headers['x-vemora-profile']).toBe(mother!._id);
});

test('each step leads one back, by its button and by the browser, and keeps what was entered', async ({
  page,
  openHome,
  isMobile,
}) => {
  await openHome(page, { hash: '#tabstrip-messages' });
  await openSpecialties(page, /Martha/);
  await choose(page, 'Cardiology');
  await press(page, 'additional-question-askingfor', 'Someone else');
  // The pattern minds capitals and the beginning, so "Female" can't match.
  await press(page, 'additional-question-askgender', /^Male/);
  await view(page, 'additional-question-askbirthyear').getByRole('textbox').fill('1950');
  await page.keyboard.press('Enter');
  const message = view(page, 'new-message').getByRole('textbox');
  await message.fill('His heart beats fast');
  await press(page, 'new-message', 'Next');
  await expect(view(page, 'ask-payment').getByText('€21').first()).toBeVisible();

  // One step back by the view's button, the next by the browser. The text and the year must
  // outlast both.
  await goBack(page, 'ask-payment');
  await expect(message).toHaveValue('His heart beats fast');
  await page.goBack();
  const year = view(page, 'additional-question-askbirthyear');
  await expect(year.getByRole('textbox')).toHaveValue('1950');
  // Going forward again from an earlier question must not empty the message either.
  await press(page, 'additional-question-askbirthyear', 'Next');
  await expect(message).toHaveValue('His heart beats fast');
  await page.goBack();
  // Lists the views from the first to the one now shown, which is the question about the year.
  // `walkBack` gets them in this order.
  const way = ['tabstrip-messages', 'send-case-help', 'select-patient', 'select-specialty'];
  const questions = ['askingfor', 'askgender', 'askbirthyear'].map((name) => `additional-question-${name}`);
  await walkBack(page, [...way, ...questions], isMobile);
});

test('a case that waits for its payment is settled by a code', async ({ page, control, openHome, isMobile }) => {
  test.skip(isMobile, 'the size of the page makes no difference');
  const shares = (await control.records('share')) as unknown as (Share & { _id: string })[];
  const share = shares.find(({ isVemoraRequest, requestStatus }) => isVemoraRequest && requestStatus === 1)!;
  // Turns an existing request into one that waits for payment. This comes before the page opens,
  // so that it loads the changed record.
  await control.changeRecord('share', share._id, { waitPaymentCase: true, currency: 'EUR' });
  await openHome(page, { hash: '#tabstrip-messages' });
  await view(page, 'tabstrip-messages').getByText('Requesting a specialist').click();
  await press(page, 'doctor-thread', 'Proceed to payment');
  // Cancelling leaves the case unpaid, but the urgent answer and the code stay chosen, as the
  // amount of 15.50 shows at the next try.
  await (await payHalf(page)).getByRole('button', { name: 'Cancel' }).click();
  // The next try must begin with the same choices.
  await press(page, 'doctor-thread', 'Proceed to payment');
  await expect(view(page, 'ask-payment').getByRole('button', { name: /Pay with card.*15.50/ })).toBeVisible();
  // Takes the kept code away to make room for another one.
  await press(page, 'ask-payment', 'Delete');
  await press(page, 'ask-payment', 'Add promo code');
  await page.keyboard.type('FRIEND');
  await page.keyboard.press('Enter');
  // With this code the button offers to send instead of to pay, so no page of the provider is
  // waited for.
  await press(page, 'ask-payment', /Send now/);
  await expect(thread(page).getByRole('button', { name: 'Proceed to payment' })).toBeHidden();
});

test('a document is asked about, from the choice of the doctor to the conversation', async ({
  page,
  control,
  openHome,
  isMobile,
}) => {
  test.skip(isMobile, 'the size of the page makes no difference');
  await openHome(page, { hash: '#tabstrip-messages' });
  // The banner shows that the application has started. Before that, the module asked for below
  // might not be there.
  await expect(view(page, 'send-case-banner')).toBeVisible();
  const [image] = await control.records('image');
  // Calls the module directly, so the test begins at the choice of the doctor. The record is
  // handed over as an argument, because the function runs in the page and can't see the test's
  // variables.
  await page.evaluate((record) => {
    const { $ms } = globalThis as unknown as {
      $ms: { getModuleByName(name: string): { askForImage(of: object): void } };
    };
    $ms.getModuleByName('messages').askForImage(record);
  }, image!);
  await press(page, 'select-doctor', /Paul Martin/);
  await expect(thread(page).getByRole('heading', { name: /Paul Martin/ })).toBeVisible();
  // Polls, because the heading can appear before the request has arrived. Exactly one message must
  // be sent.
  await expect.poll(async () => (await control.received('newMessage')).length).toBe(1);
});
