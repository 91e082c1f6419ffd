/*
 * Follows a patient without any data through her first entries in German, then checks the stored
 * numbers and the start of a consultation. The `control` fixture is replaced, so the test begins
 * with a new account instead of the usual patient. `measure` starts and ends at the profile, which
 * lets its calls follow each other, for her and later for her child.
 */
import type { Page } from '@playwright/test';
import type { PatientProfile } from '../src/profile';
import { Control } from './support/control';
import { test as base, expect } from './support/fixtures';
import { press, view } from './support/steps';

/** Starts with a patient who has just created an account and has no settings, records or family. */
const test = base.extend({
  control: async ({ baseURL }, use) => {
    await use(await Control.start(new URL(baseURL!).origin, { isNew: true, language: 'de' }));
  },
});

const home = (page: Page) => view(page, 'tabstrip-profile');

/** Enters a reading, beginning at the profile, and returns there. */
async function measure(page: Page, name: string, id: string, typed: string, read: string) {
  await home(page).locator('#profile-vitals').click();
  // The button's name goes on after the name of the vital sign, so the pattern fixes only its
  // beginning.
  await press(page, 'tabstrip-profile-vitals', new RegExp(`^${name}`));
  await press(page, 'vital-details', 'Hinzufügen');
  await view(page, `add-${id}`).getByRole('textbox').fill(typed);
  await page.keyboard.press('Enter');
  await expect(view(page, 'lastReading')).toHaveText(read);
  // Enter has already closed the view for adding. One step back leads from the details to the
  // list, the second one to the profile.
  await page.goBack();
  await page.goBack();
  await expect(home(page).locator('#profile-vitals')).toBeVisible();
}

test('the first day of a new patient, in German: each number is kept as she meant it', async ({
  page,
  control,
  isMobile,
  openHome,
}) => {
  test.skip(!isMobile, 'The size of the page makes no difference.');
  await openHome(page, { hash: '#tabstrip-profile' });
  await measure(page, 'Gewicht', 'weight', '72,5', '72,5 kg');
  await measure(page, 'Blutzucker', 'blood-glucose', '5,6', '5,6 mM');
  await press(page, 'tabstrip-profile', 'Bearbeiten');
  await expect(page.getByLabel('Gewicht, kg')).toHaveValue('72,5');
  // These are the Arabic-Indic digits for 170. They are typed one by one, as on a keyboard, so the
  // field has to accept each of them as it comes.
  await page.getByLabel('Größe, cm').pressSequentially('١٧٠');
  await page.getByRole('button', { name: 'Speichern', exact: true }).click();
  await expect(home(page).locator('#profile-vitals')).toBeVisible();

  await home(page).locator('#profile-family').click();
  await press(page, 'tabstrip-profile-family', 'Familienmitglied hinzufügen');
  const member = view(page, 'profile-family-member');
  await member.getByLabel('Vorname').fill('Emil');
  await member.getByLabel('Nachname').fill('Lind');
  // No date of birth is given. Unlike a date that is only partly filled in, an empty one is
  // accepted.
  await member.getByRole('button', { name: 'Fertig' }).click();
  await expect(view(page, 'tabstrip-profile-family').getByText('Emil Lind')).toBeVisible();
  await page.goBack();
  await press(page, 'tabstrip-profile', 'Emil');
  await measure(page, 'Körpertemperatur', 'body-temperature', '39,6', '39,6 °C');
  // Returns from Emil to the patient, since the consultation further down is to be hers.
  await press(page, 'tabstrip-profile', 'Sie');

  const [nora] = (await control.records('profile')) as PatientProfile[];
  // The record keeps other units than those typed: 72.5 kg are 159.84 pounds, 5.6 mM of glucose
  // are 100.9 mg/dL, and 170 cm are 66.93 inches. A comma read wrongly, such as 725 for 72,5,
  // would show here.
  expect(nora).toMatchObject({ weight: 159.84, bloodGlucose: 100.9, height: 66.93 });

  await page.locator('#sectionTabStrip [data-section=messages]').click();
  await view(page, 'send-case-banner').click();
  await press(page, 'send-case-help', 'Weiter');
  await press(page, 'select-patient', /Nora/);
  await view(page, 'select-specialty').getByText('Kardiologie').click();
  await press(page, 'select-specialty', 'Konsultation beginnen');
  await press(page, 'additional-question-askingfor', 'Für mich');
  const question = view(page, 'additional-question-askgender');
  await expect(question.getByRole('region', { name: 'Welches Geschlecht haben Sie?' })).toBeVisible();
  await expect(question.getByText('Bitte bestätigen')).toHaveCount(0);
});
