/*
 * Walks through the application along the journeys below and expects inspectScreen to report
 * nothing on each screen, in several looks. The loops at the end make one test for each pair of
 * journey and language. A test calls openHome once, so the steps of a screen start where those of
 * the previous one ended, and the order in the table matters. Each look is turned off again before
 * the next one, so that looks don't add up.
 */
import type { Page, ViewportSize } from '@playwright/test';
import { expect, test } from './support/fixtures';
import { inspectScreen } from './support/inspect-screen';
import { press, view } from './support/steps';

type Open = (page: Page) => Promise<void>;

/**
 * Returns a step instead of clicking at once, because no page exists yet when the table is built.
 * For example, tab('calendars') later clicks #open-calendars.
 */
const tab =
  (section: string): Open =>
  (page) =>
    page.locator(`#open-${section}`).click();
const profileRow =
  (name: string): Open =>
  (page) =>
    page.locator(`#profile-${name}`).click();
/**
 * Goes back one entry in the history. The profile journey needs it twice before the images,
 * because the form for lab results was opened on top of their list.
 */
const back: Open = async (page) => {
  await page.goBack();
};

/** Journeys through the application. Each has its start and its screens: the id of a view, and the steps that lead
 *  there from the previous one. */
const journeys: Record<string, { hash: string; screens: [id: string, ...open: Open[]][] }> = {
  'the search': {
    hash: '#tabstrip-search',
    screens: [
      ['tabstrip-search'],
      ['find-doctor', (page) => press(page, 'tabstrip-search', /Cardiology|Kardiologie/)],
      ['found-verified-doctor', (page) => view(page, 'find-doctor').getByRole('button', { name: /Rusev/ }).click()],
    ],
  },
  'conversations and bookings': {
    hash: '#tabstrip-messages',
    screens: [
      ['tabstrip-messages'],
      ['doctor-thread', (page) => page.locator('.thread-row').first().click()],
      ['tabstrip-calendars', back, tab('calendars')],
      ['tabstrip-appointments', tab('appointments')],
    ],
  },
  'a questionnaire': {
    hash: '#tabstrip-messages',
    screens: [
      [
        'fill-person-details',
        (page) => page.locator('.thread-row').filter({ hasText: /Weber/ }).first().click(),
        (page) =>
          view(page, 'doctor-thread')
            .getByRole('button', { name: /^(Start now|Jetzt starten)$/ })
            .last()
            .click(),
      ],
      ['fill-questions', (page) => press(page, 'fill-person-details', /Continue|Weiter/)],
    ],
  },
  'the health record': {
    hash: '#tabstrip-condition',
    screens: [
      ['tabstrip-condition-view'],
      [
        'tabstrip-condition-treatment',
        (page) =>
          view(page, 'tabstrip-condition-view')
            .locator('ion-segment-button', { hasText: /Treatments|Behandlungen/ })
            .click(),
        (page) =>
          view(page, 'tabstrip-condition-view')
            .getByRole('button', { name: /every day|täglich|jeden Tag/i })
            .first()
            .click(),
      ],
      ['tabstrip-condition', back, (page) => press(page, 'tabstrip-condition-view', /Conditions|Erkrankungen/)],
      ['main-reminders-default', (page) => press(page, 'tabstrip-condition', /Reminders|Erinnerungen/)],
      [
        'create-condition-details',
        back,
        (page) => press(page, 'tabstrip-condition', /Add condition|Erkrankung hinzufügen/),
        (page) => press(page, 'create-condition', /Skip|Überspringen/),
      ],
    ],
  },
  'the profile': {
    hash: '#tabstrip-profile',
    screens: [
      ['tabstrip-profile'],
      ['tabstrip-profile-vitals', profileRow('vitals')],
      ['tabstrip-profile-lab-results', back, profileRow('lab-results')],
      [
        'create-lab-results',
        (page) => press(page, 'tabstrip-profile-lab-results', /Add results|Laborwerte hinzufügen/),
      ],
      ['tabstrip-profile-view-images', back, back, profileRow('images')],
      ['tabstrip-profile-family', back, profileRow('family')],
      ['profile-doctors', back, profileRow('my-doctors')],
      ['view-options', back, profileRow('settings')],
    ],
  },
};

/** Returns the size of a phone in landscape, or of a large window. */
const otherSize = (isMobile: boolean) => (isMobile ? { width: 667, height: 331 } : { width: 1920, height: 1080 });

/** Returns the settings that some people use for their screens, each with functions that turn it on and off. */
const looksOf = (isMobile: boolean, usual: ViewportSize): Record<string, [on: Open, off: Open]> => ({
  'as it comes': [async () => {}, async () => {}],
  'in large letters': [(page) => setSize(page, '200%'), (page) => setSize(page, '')],
  'in colours of their own': [
    (page) => page.emulateMedia({ forcedColors: 'active' }),
    (page) => page.emulateMedia({ forcedColors: 'none' }),
  ],
  'in another size': [(page) => page.setViewportSize(otherSize(isMobile)), (page) => page.setViewportSize(usual)],
});

/**
 * Sets an inline font size on the root element, which lengths in rem follow. The size goes in as
 * an argument, because the inner function runs in the page and can't see the variables of the
 * test.
 */
const setSize = (page: Page, size: string) =>
  page.evaluate((fontSize) => {
    document.documentElement.style.fontSize = fontSize;
  }, size);

/** Languages in which the screens are tested. German has long words, so it is tested with large letters. */
const languages = { en: '', de: ' in German' };

// The suffix of the language keeps the titles apart, since Playwright rejects two tests with the
// same title in one file.
for (const [name, { hash, screens }] of Object.entries(journeys))
  for (const [language, inLanguage] of Object.entries(languages))
    test(`everybody can read ${name}${inLanguage}`, async ({ control, isMobile, openHome, page }) => {
      test.skip(language !== 'en' && !isMobile, 'there is room enough');
      // The questionnaire must be in the conversation before the page opens, because the first
      // screen of this journey is reached through its start button.
      if (name === 'a questionnaire') await control.doctorWrites({ kind: 'fullQuestionnaire', isSilent: true });
      // The usual size is read before a look changes it, so that the last look can restore it;
      // Playwright gives null here if no viewport is set. English keeps four looks and German one,
      // so a journey of four screens takes sixteen inspections in English and four in German.
      const looks = Object.entries(looksOf(isMobile, page.viewportSize()!)).filter(
        ([look]) => language === 'en' || look === 'in large letters',
      );
      await openHome(page, { hash, language });
      // A screen without steps, such as 'tabstrip-profile', is the one that openHome already leads
      // to.
      for (const [id, ...steps] of screens) {
        for (const step of steps) await step(page);
        await expect(view(page, id)).toBeVisible();
        for (const [look, [on, off]] of looks) {
          await on(page);
          // Polled, because the layout may settle a moment after the look changes. Playwright
          // sends the source of inspectScreen to the page, so that function can't use anything
          // declared outside it. The message names the screen and the look, which the title of the
          // test doesn't tell.
          await expect.poll(() => page.evaluate(inspectScreen), `${id}, ${look}`).toEqual([]);
          await off(page);
        }
      }
    });
