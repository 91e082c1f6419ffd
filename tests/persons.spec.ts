import type { Page } from '@playwright/test';
import sharp from 'sharp';
import type { Services } from '../src/shell/services';
import { expect, test } from './support/fixtures';

interface Screen {
  what: string;
  id: string;
  open(page: Page): Promise<unknown>;
  /** The rest of an entry, after the way back. */
  add(page: Page): Promise<unknown>;
  /** in the address of the request that stores it */
  stores: string;
}

const press = (page: Page, screen: string, name: string | RegExp) =>
  page.locator(screen).getByRole('button', { name }).first().click();

async function openWeight(page: Page) {
  await page.locator('#profile-vitals').click();
  await press(page, '#tabstrip-profile-vitals', /^Weight/);
  await expect(page.locator('#lastReading')).toHaveText(/^69\.0\skg$/);
}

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

const screens: Screen[] = [
  {
    what: 'her profile',
    id: '#tabstrip-profile',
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
    open: async (page) => {
      await page.locator('#profile-images').click();
      await expect(page.getByText('Vaccination card')).toBeVisible();
    },
    add: async (page) => {
      const buffer = await sharp({ create: { width: 80, height: 60, channels: 3, background: '#7a9' } })
        .jpeg()
        .toBuffer();
      const chooser = page.waitForEvent('filechooser');
      await press(page, '#tabstrip-profile-view-images', 'Add');
      await page.getByRole('button', { name: 'Upload document' }).click();
      await (await chooser).setFiles({ name: 'knee.jpg', mimeType: 'image/jpeg', buffer });
      await press(page, '#select-image-preview', 'Use');
    },
    stores: 'saveImage',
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
    open: async (page) => {
      await press(page, '#tabstrip-profile', /^Blood pressure diary/);
      await press(page, '#show-protocol', 'Add a measurement');
      await page.locator('#protocol-pages').getByLabel('Upper value').fill('133');
      await page.locator('#protocol-pages').getByLabel('Lower value').fill('81');
    },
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

for (const { what, id, open, add, stores } of screens)
  test(`beneath a conversation about her daughter a mother’s screen stays hers: ${what}`, async ({
    page,
    control,
    openHome,
  }) => {
    await openHome(page, { hash: '#tabstrip-profile' });
    await expect(page.locator('#tabstrip-profile').getByText('Penicillin')).toBeVisible();
    await open(page);
    const screen = page.locator(id);
    await expect(screen).toBeVisible();
    const name = screen.locator('.profile-indicator');
    // The time may go on.
    const texts = async () => (await screen.innerText()).replace(/\d+:\d+/, '').match(/\d[\d.,/]* ?\S+/g);
    const before = await texts();

    const { _id: shareId } = (await control.records('share')).find(({ childId }) => childId)!;
    // As "Chat" does in a call.
    await page.evaluate((shareId) => {
      const { $ms } = globalThis as unknown as { $ms: Services['moduleService'] };
      return $ms.getModuleByName('messages')!.openThreadView(shareId);
    }, String(shareId));
    await expect(page.locator('#doctor-thread').getByRole('textbox')).toBeVisible();
    await page.goBack();

    await expect(screen).toBeVisible();
    await expect(name.filter({ hasText: 'Sofie' })).toHaveCount(0);
    await expect.poll(texts).toEqual(before);
    await add(page);
    const stored = async () => (await control.received(stores)).filter(({ method }) => method !== 'GET');
    await expect.poll(async () => (await stored()).length).toBe(1);
    const [{ headers }] = (await stored()) as [Awaited<ReturnType<typeof stored>>[0]];
    expect([undefined, control.patient.id]).toContain(headers['x-vemora-profile']);
  });
