/*
 * Lays a conversation about a daughter over the screens of her mother, and checks that the screens
 * beneath still show and store the mother's data. A table describes the screens, and one test is
 * made for each row: it opens the screen, notes its numbers, opens the conversation, goes back and
 * compares. Rows with an `add` step then complete an entry, whose request must belong to the
 * mother. Two further tests cover work that finishes while the conversation is still open.
 */
import type { Page } from '@playwright/test';
import sharp from 'sharp';
import type { ReceivedRequest } from '../service/control/traffic';
import type { Services } from '../src/shell/services';
import { openChildConversation } from './support/child-conversation';
import type { Control } from './support/control';
import { expect, test } from './support/fixtures';
import { turnTab } from './support/tab';

/**
 * A row of the table below. A row with `add` must have `stores` as well, because the test uses it
 * to find the request that the entry causes. Rows without `add` end after the comparison.
 */
interface Screen {
  what: string;
  id: string;
  open(page: Page): Promise<unknown>;
  /** does something while a conversation covers the screen */
  meanwhile?(page: Page): Promise<unknown>;
  /** completes an entry after the way back */
  add?(page: Page): Promise<unknown>;
  /** part of the address of the request that stores the entry */
  stores?: string;
}

/**
 * The part of the page's global object that the tests call directly.
 */
interface Names {
  client: Pick<Services, 'imageService'>;
}

/**
 * Takes the first match, because a name given as a string also matches buttons that merely contain
 * it.
 */
const press = (page: Page, screen: string, name: string | RegExp) =>
  page.locator(screen).getByRole('button', { name }).first().click();

/** Uploads a photo by pressing these buttons one after the other. */
async function choosePhoto(page: Page, screen: string, add: string, kind: string, use: string) {
  // A real picture, made in memory, so it can be decoded and previewed like any photo.
  const buffer = await sharp({ create: { width: 80, height: 60, channels: 3, background: '#7a9' } })
    .jpeg()
    .toBuffer();
  // The chooser opens during the second press, so it is awaited from before the first.
  const chooser = page.waitForEvent('filechooser');
  await press(page, screen, add);
  await page.getByRole('button', { name: kind }).click();
  await (await chooser).setFiles({ name: 'knee.jpg', mimeType: 'image/jpeg', buffer });
  await press(page, '#select-image-preview', use);
}

/** Simulates that the phone is locked and unlocked. `reads` is part of the address that the page then requests. */
async function comeBack(page: Page, reads: string) {
  // Listens before the page is hidden, because the reading may start as soon as it is visible
  // again.
  const reading = page.waitForResponse(`**/${reads}/**`);
  await turnTab(page, 'hidden');
  await turnTab(page, 'visible');
  await reading;
}

async function openDocuments(page: Page) {
  await page.locator('#profile-images').click();
  // Waits for a document that is known to exist, so that the list has been loaded before its text
  // is noted.
  await expect(page.getByText('Vaccination card')).toBeVisible();
}

async function openWeight(page: Page) {
  await page.locator('#profile-vitals').click();
  await press(page, '#tabstrip-profile-vitals', /^Weight/);
  // The value must have arrived before the test notes the numbers on this screen.
  await expect(page.locator('#lastReading')).toHaveText(/^69\.0\skg$/);
}

/**
 * Fills in the value without sending it, so callers can leave it half entered or complete it
 * themselves.
 */
async function enterWeight(page: Page) {
  await press(page, '#vital-details', 'Add');
  await page.locator('#add-weight').getByLabel('Weight', { exact: true }).fill('71.5');
}

async function openNote(page: Page) {
  await page.getByRole('button', { name: 'Conditions' }).click();
  await page.locator('#tabstrip-condition-view ion-segment-button', { hasText: 'Notes' }).click();
  await press(page, '#tabstrip-condition-view', 'Add a note');
  await page.getByLabel('Type your note...').fill('Worse at night');
}

/**
 * Stops before "Next", with both values filled in and nothing sent.
 */
async function enterPressure(page: Page) {
  await press(page, '#tabstrip-profile', /^Blood pressure diary/);
  await press(page, '#show-protocol', 'Add a measurement');
  await page.locator('#protocol-pages').getByLabel('Upper value').fill('133');
  await page.locator('#protocol-pages').getByLabel('Lower value').fill('81');
}

const screens: Screen[] = [
  {
    what: 'her profile',
    id: '#tabstrip-profile',
    // The test begins on the profile, so there is nothing to open.
    open: async () => {},
    add: async (page) => {
      await press(page, '#tabstrip-profile', 'Edit');
      await page.getByLabel('First name').fill('Marta');
      await page.keyboard.press('Enter');
    },
    stores: '/profile/',
  },
  {
    what: 'what she has to take',
    id: '#main-reminders-default',
    open: async (page) => {
      await page.getByRole('button', { name: 'Conditions' }).click();
      await press(page, '#tabstrip-condition-view', /^Reminders/);
    },
    add: (page) => press(page, '#main-reminders-default', /^Take/),
    stores: '/treatmentItem/',
  },
  {
    what: 'the chart of her weight',
    id: '#vital-details',
    open: openWeight,
    // The form is opened after the way back here, whereas the next row fills it in before the
    // conversation. Together they cover a new entry and one that was interrupted.
    add: (page) => enterWeight(page).then(() => page.keyboard.press('Enter')),
    stores: '/profile/',
  },
  {
    what: 'a weight half entered',
    id: '#add-weight',
    open: (page) => openWeight(page).then(() => enterWeight(page)),
    add: (page) => press(page, '#add-weight', 'Add'),
    stores: '/profile/',
  },
  {
    what: 'her lab results',
    id: '#tabstrip-profile-lab-results',
    open: (page) => page.locator('#profile-lab-results').click(),
    add: async (page) => {
      await press(page, '#tabstrip-profile-lab-results', /^Glucose in blood/);
      await page.locator('#lab-item-info').getByLabel('Enter value').fill('6.1');
      await page.locator('#lab-item-info').getByLabel('Enter value').press('Enter');
    },
    stores: '/labResult/',
  },
  {
    what: 'her documents',
    id: '#tabstrip-profile-view-images',
    open: openDocuments,
    // While the conversation is open, the documents are read again and a photo is sent to the
    // doctor. Neither may bring the daughter's pictures into the list beneath.
    meanwhile: async (page) => {
      await comeBack(page, 'image/where');
      await choosePhoto(page, '#doctor-thread', 'Upload from device', 'Upload image', 'Send');
      await expect(page.locator('#doctor-thread .is-mine .message-documents')).toBeVisible();
      // Waits for the documents, because everything that follows from the upload has happened then.
      await page.evaluate(() => (globalThis as unknown as { vemo: Names }).vemo.client.imageService.getImages());
    },
    add: (page) => choosePhoto(page, '#tabstrip-profile-view-images', 'Add', 'Upload document', 'Use'),
    stores: 'saveImage',
  },
  {
    what: 'the history of her conditions',
    id: '#conditions-history-report',
    open: async (page) => {
      await page.locator('#profile-history').click();
      await page.getByRole('button', { name: 'Condition history' }).click();
      await expect(page.locator('#conditions-history-report').getByRole('listitem').first()).toBeVisible();
    },
    // Returning to the page makes it read the actions again, at a time when the conversation in
    // front is about the daughter.
    meanwhile: (page) => comeBack(page, 'action/where'),
  },
  {
    what: 'an app',
    id: '#protocol-info',
    open: async (page) => {
      await press(page, '#tabstrip-profile', 'Add app');
      await page.getByRole('button', { name: 'Smoke-free', exact: true }).click();
    },
    add: async (page) => {
      await press(page, '#protocol-info', 'Install: Smoke-free');
      await page.getByRole('dialog').getByRole('button', { name: 'I agree' }).click();
      await page.getByRole('button', { name: /Ivan Petrov/ }).click();
    },
    stores: 'installProtocol',
  },
  {
    what: 'a blood pressure half entered',
    id: '#protocol-pages',
    open: enterPressure,
    add: async (page) => {
      await press(page, '#protocol-pages', 'Next');
      await press(page, '#protocol-pages', 'Save');
    },
    stores: 'addProtocolItems',
  },
  {
    what: 'a note half written',
    id: '#show-condition-note',
    open: openNote,
    add: (page) => page.getByRole('button', { name: 'Save' }).click(),
    stores: '/note/',
  },
  {
    what: 'a symptom half entered',
    id: '#create-condition-item',
    open: async (page) => {
      await page.getByRole('button', { name: 'Conditions' }).click();
      await press(page, '#tabstrip-condition-view', 'Add a symptom');
      await page.getByLabel('Search for a symptom...').fill('Dizzy when rising');
    },
    add: async (page) => {
      await page.getByRole('button', { name: /^Add just/ }).click();
      await press(page, '#create-symptom-details', 'Done');
    },
    stores: '/symptom/',
  },
];

/**
 * A request counts as the patient's own if it names no profile or names hers. With the daughter's
 * id in the header the result is false.
 */
const isOf = ({ patient }: Control, { headers }: ReceivedRequest) =>
  [undefined, patient.id].includes(headers['x-vemora-profile'] as string | undefined);

for (const { what, id, open, meanwhile, add, stores } of screens)
  test(`beneath a conversation about her daughter a mother’s screen stays hers: ${what}`, async ({
    page,
    control,
    openHome,
  }) => {
    // Turns off the doctors' replies, because their notifications would cover the next button.
    await control.change({ answerTime: 0 });
    await openHome(page, { hash: '#tabstrip-profile' });
    // Something from the mother's own record must be visible first, so that her data has been
    // loaded before the screen is opened.
    await expect(page.locator('#tabstrip-profile').getByText('Penicillin')).toBeVisible();
    await open(page);
    const screen = page.locator(id);
    await expect(screen).toBeVisible();
    const name = screen.locator('.profile-indicator');
    // Leaves out times of day, which may change meanwhile.
    const texts = async () => (await screen.innerText()).replace(/\d+:\d+/, '').match(/\d[\d.,/]* ?\S+/g);
    // Keeps the numbers with the word that follows them, so "Weight 69.0 kg" gives "69.0 kg". A
    // screen without numbers gives null, which then must be null again afterwards.
    const before = await texts();

    await openChildConversation(page, control);
    await meanwhile?.(page);
    // Closes the conversation and uncovers the screen, which must not have been replaced in the
    // meantime.
    await page.goBack();

    await expect(screen).toBeVisible();
    // Sofie is the daughter, so her name must not appear as the owner of this screen.
    await expect(name.filter({ hasText: 'Sofie' })).toHaveCount(0);
    // Polls, because the screen may still be updating after the way back.
    await expect.poll(texts).toEqual(before);
    if (!add) return;
    // Reading may use the same address as storing, so GET requests are left out.
    const stored = async () => (await control.received(stores)).filter(({ method }) => method !== 'GET');
    // Counted just before the entry, because earlier steps may have stored something too. With the
    // documents, the photo for the doctor has been uploaded by then.
    const earlier = (await stored()).length;
    await add(page);
    await expect.poll(async () => (await stored()).length).toBe(earlier + 1);
    // The newest request is the one that `add` has caused. Who it belongs to is decided here and
    // not by the screen's appearance.
    expect(isOf(control, (await stored()).at(-1)!)).toBe(true);
  });

test('a blood pressure that the diary stores late is in a mother’s record while that conversation is still open', async ({
  page,
  control,
  isMobile,
  openHome,
}) => {
  test.skip(!isMobile, 'The size of the page makes no difference.');
  await openHome(page, { hash: '#tabstrip-profile' });
  await enterPressure(page);
  await press(page, '#protocol-pages', 'Next');
  // Holds the answer back for 3 seconds, so that the conversation is open when the diary's entry
  // is completed.
  await control.disturb('addProtocolItems', { delay: 3000 });
  await press(page, '#protocol-pages', 'Save');
  await openChildConversation(page, control);
  const pressures = async () => (await control.records('profile')).map(({ bloodPressure }) => bloodPressure);
  // Compares the complete list, so there must be one profile record and it must hold the values
  // from the form. The test never goes back, which shows that the record doesn't wait for the
  // conversation to close.
  await expect.poll(pressures).toEqual([{ systolic: 133, diastolic: 81 }]);
});

test('the code for a mother’s large pictures stays hers, also when it is renewed beneath that conversation', async ({
  page,
  control,
  isMobile,
  openHome,
}) => {
  test.skip(!isMobile, 'A computer needs no code.');
  // The clock must be replaced before the page is opened, so that the timer for renewing the code
  // runs on it.
  await page.clock.install();
  await openHome(page, { hash: '#tabstrip-profile' });
  await openDocuments(page);
  await press(page, '#tabstrip-profile-view-images', /^Upload MRI/);
  // The first code has to be on the screen before the conversation covers it, as it accounts for
  // the first of the two requests.
  await expect(page.locator('#desktop-upload output')).toHaveText(/^\d{6}$/);
  await openChildConversation(page, control);
  const asked = () => control.received('requestUploadCode');
  // Moves the page's time on by 30 seconds, which makes the renewal due without waiting for it.
  await page.clock.fastForward(30_000);
  await expect.poll(async () => (await asked()).length).toBe(2);
  // Both requests must be the mother's: the one from her own screen and the one made beneath the
  // conversation.
  expect((await asked()).map((request) => isOf(control, request))).toEqual([true, true]);
});
