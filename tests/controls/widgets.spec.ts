/*
 * Drives the widgets of the workbench by mouse, finger and keyboard, and compares what the page
 * then shows or tells a screen reader. Tests open a bench with `openBench`, whose optional third
 * argument sets the language or the edition, and use `state` to pick one example of a bench. What
 * a widget answers is usually read from the element with the role `status`. Checks through
 * `expect(locator)` retry until they hold, whereas boxes and rows that are read once need the page
 * to be ready.
 */
import { expect, type Locator, type Page, test } from '@playwright/test';
import { drag } from '../support/finger';
import { openBench, state } from '../support/workbench';

const widgets = [
  'ActionSheetButton',
  'AutoResizeTextarea',
  'DateControl',
  'DatePickerExt',
  'DocumentRepeater',
  'ImageRepeater',
  'ItemCarousel',
  'ListView',
  'NumericSelect',
  'PhoneNumberControl',
  'PlayVideoButton',
  'QRCodeDisplay',
  'RatingBox',
  'ServerMarkup',
  'SingleSelect',
  'XListView',
];

for (const language of ['en', 'de', 'bg'])
  test(`in "${language}" every control has a name`, async ({ page }) => {
    const problems: string[] = [];
    page.on('pageerror', (error) => problems.push(error.message));
    for (const widget of widgets) {
      await openBench(page, widget, `language=${language}`);
      const main = page.getByRole('main');
      await expect(main.getByRole('region').first()).toBeVisible();
      const controls = await main.ariaSnapshot();
      // In the snapshot, a name stands in quotes right after the role: `- button "Next"` passes,
      // while a bare `- button` or `- textbox: 12` matches the pattern and fails, with the widget
      // as the message.
      expect(controls, widget).not.toMatch(/- (button|textbox|checkbox|combobox|spinbutton|group|img)(?! ")/);
    }
    expect(problems).toEqual([]);
  });

test.describe('whoever presses it', () => {
  test.use({ hasTouch: true });

  const ways: Record<string, (control: Locator) => Promise<void>> = {
    'a finger': async (control) => {
      // Waits, because a tap that follows too quickly would count as the second half of a double tap.
      await control.page().waitForTimeout(500);
      await control.tap();
    },
    'a mouse': (control) => control.click(),
    'a keyboard': (control) => control.press('Enter'),
  };
  /** buttons to press one after the other, and the text that the page then shows */
  const presses: [widget: string, buttons: (string | RegExp)[], answer: string][] = [
    ['ActionSheetButton', ['Edit', 'Delete'], 'Delete'],
    ['DocumentRepeater', ['knee.mp4'], 'playable'],
    ['ImageRepeater', ['photo2.jpg'], 'photo2'],
    ['ListView', ['Jul'], 'Jul'],
    ['NumericSelect', ['Next'], 'NaN'],
    ['PlayVideoButton', ['Play video'], '1'],
    ['XListView', [/^Profile/], 'open Profile'],
  ];
  for (const [name, press] of Object.entries(ways))
    test(`${name} gets the same answers`, async ({ page }) => {
      // The expected texts don't depend on the way of pressing. For ActionSheetButton, 'Edit'
      // opens the sheet, and 'Delete' in it gives the answer.
      for (const [widget, buttons, answer] of presses) {
        await openBench(page, widget);
        for (const button of buttons) await press(page.getByRole('main').getByRole('button', { name: button }).first());
        await expect(page.getByRole('status').first(), widget).toHaveText(answer);
      }
      await openBench(page, 'SingleSelect');
      // Names match by substring and regardless of case, so without `exact`, 'Male' would also
      // find a 'Female'.
      await press(page.getByRole('button', { name: 'Male', exact: true }));
      // Fails if two buttons are pressed at once, because the locator must find exactly one.
      await expect(page.getByRole('button', { pressed: true })).toHaveAccessibleName('Male');
    });
});

test.describe('date picker', () => {
  // The label is part of the button's name and the date is its text, so this locator still holds
  // after the date has changed.
  const field = (page: Page) => page.getByRole('button', { name: 'FORMAT7' });

  test('a date that can’t be changed is read with its label', async ({ page }) => {
    await openBench(page, 'DatePickerExt');
    await expect(state(page, 'Dates')).toMatchAriaSnapshot('- listitem: disabled 05/03/2024');
  });

  test('a date is typed in place of its text', async ({ page }) => {
    await openBench(page, 'DatePickerExt');
    await field(page).press('Enter');
    // The browser's own date field expects the month first, whatever the language of the page.
    await page.keyboard.type('08172023');
    await page.keyboard.press('Enter');
    // Typed as month, day and year, 08 17 2023, but shown with the day first.
    await expect(field(page)).toHaveText('17 Aug 2023');
    await expect(field(page)).toBeFocused();
  });

  test('the desktop edition opens a calendar below the text', async ({ page }) => {
    await openBench(page, 'DatePickerExt', 'desktop');
    await field(page).click();
    const calendar = page.getByRole('dialog', { name: 'FORMAT7' });
    await calendar.getByRole('button', { name: '17 March' }).click();
    await calendar.getByRole('button', { name: 'Done' }).click();
    await expect(calendar).toBeHidden();
    await expect(field(page)).toHaveText('17 Mar 2024');

    // The calendar is higher than a phone in landscape, so it must scroll.
    await page.setViewportSize({ width: 667, height: 331 });
    await field(page).click();
    // No 'Done' follows here: the text changes with this press alone.
    await calendar.getByRole('button', { name: 'Not set' }).click();
    await expect(field(page)).toHaveText('Not set');
  });

  test('the calendar speaks the user’s language', async ({ page }) => {
    await openBench(page, 'DatePickerExt', 'desktop&language=de');
    await field(page).click();
    const calendar = page.getByRole('dialog', { name: 'FORMAT7' });
    // One step on from March 2024, so the button that names the month now reads April 2024.
    // Pressing that one brings up the slider for the year.
    await calendar.getByRole('button', { name: 'Nächster Monat' }).click();
    await calendar.getByRole('button', { name: 'April 2024' }).click();
    await expect(calendar.getByRole('slider', { name: 'Jahr' })).toBeVisible();
  });
});

test.describe('date control', () => {
  test('a day that the month lacks is an error, and stays chosen', async ({ page }) => {
    await openBench(page, 'DateControl');
    const [day, month, year] = ['Day', 'Month', 'Year'].map((part) =>
      page.getByRole('group', { name: 'Date of birth' }).nth(1).getByLabel(part),
    );
    await day!.selectOption('31');
    await month!.selectOption('Apr');
    await year!.selectOption('1980');
    // 31 April doesn't exist, so the answer holds an error, while the day stays at 31 instead of
    // jumping to another one. Choosing 30 then makes the date valid.
    await expect(page.getByRole('status')).toContainText('"validationError": true');
    await expect(day!).toHaveValue('31');
    await day!.selectOption('30');
    await expect(page.getByRole('status')).toContainText('"day": 30');
  });

  test.describe('in America', () => {
    // Only the time zone is set here, not the language, so the order of the parts has to follow
    // from the zone.
    test.use({ timezoneId: 'America/New_York' });
    test('the month comes first', async ({ page }) => {
      await openBench(page, 'DateControl');
      const parts = state(page, 'Coming days, without a label').getByRole('combobox');
      await expect(parts.first()).toHaveAccessibleName('Month');
    });
  });
});

test('a telephone number is taken as people write it, with the code that came along', async ({ page }) => {
  await openBench(page, 'PhoneNumberControl');
  const number = page.getByLabel('Phone number').last();
  const taken = page.getByRole('status');
  await number.fill('088 123-4567');
  // The leading zero, the space and the hyphen are dropped from the value, while the field keeps
  // the text as typed.
  await expect(taken).toHaveText('+359 881234567');
  await expect(number).toHaveValue('088 123-4567');
  await number.fill('+44 7400 123456');
  await expect(taken).toHaveText('United Kingdom +44 7400123456');
  // The typed +44 has already picked the United Kingdom. Once the focus leaves, the field holds
  // only the rest, 7400123456.
  await number.blur();
  await expect(number).toHaveValue('7400123456');
  // In Italy, the leading zero belongs to the number.
  await page.getByLabel('Country').selectOption('Italy +39');
  await number.fill('06 1234 5678');
  await expect(taken).toHaveText('Italy +39 0612345678');
});

test('a text area has the rows that its text needs', async ({ page }) => {
  await openBench(page, 'AutoResizeTextarea');
  const area = page.getByLabel('Confirm').last();
  // Read once, without a retry, so the area must have set its rows by the time fill() returns.
  const rows = () => area.evaluate((element: HTMLTextAreaElement) => element.rows);
  await area.fill('1\n2\n3');
  expect(await rows()).toBe(3);
  // Six lines give 5 rows, the upper limit of this area. An empty text, further down, still gets
  // 1.
  await area.fill('1\n2\n3\n4\n5\n6');
  expect(await rows()).toBe(5);
  await area.fill('1\n2');
  expect(await rows()).toBe(2);
  await area.fill('');
  expect(await rows()).toBe(1);
  // This text area has no limit for its rows, and must adapt them to a narrower window.
  const endless = page.getByLabel('∞');
  expect(await endless.evaluate((element: HTMLTextAreaElement) => element.rows)).toBe(8);
  await page.setViewportSize({ width: 390, height: 844 });
  // Retries, because the rows may follow the resize with a delay. In the narrow window the same
  // text needs 16 rows instead of 8.
  await expect(endless).toHaveJSProperty('rows', 16);
});

test('an action sheet opens from its button, from another one, or not at all', async ({ page }) => {
  await openBench(page, 'ActionSheetButton');
  const sheet = page.getByRole('dialog', { name: 'Edit' });
  // Opened by keyboard here and by mouse below, and closed once by an answer and once by 'Cancel'.
  await state(page, 'In a row').getByRole('button').press('Enter');
  await sheet.getByRole('button', { name: 'Delete' }).press('Enter');
  await expect(sheet).toBeHidden();
  await expect(page.getByRole('status')).toHaveText('Delete');

  await state(page, 'Opened by another control').getByRole('button').click();
  await sheet.getByRole('button', { name: 'Cancel' }).click();
  await expect(sheet).toBeHidden();

  await state(page, 'Refused').getByRole('button').click();
  await expect(sheet).toBeHidden();
});

test.describe('carousel', () => {
  const status = (page: Page) => page.getByRole('status');

  test('a press on a neighbour only brings it to the middle', async ({ page }) => {
    await openBench(page, 'ItemCarousel');
    const cards = page.getByRole('list', { name: 'Cards' });
    // `last` isn't a box but an offset: 10 pixels in from the right edge and 60 down from the top,
    // where the next card is to be hit.
    const [first, last] = [await cards.boundingBox(), { x: 10, y: 60 }];
    await page.mouse.click(first!.x + first!.width - last.x, first!.y + last.y);
    // The number alone is the position, counted from 0. A name after it, as in '1 Profile', means
    // that the card in the middle was pressed.
    await expect(status(page)).toHaveText('1');
    await page.mouse.click(first!.x + first!.width / 2, first!.y + last.y);
    await expect(status(page)).toHaveText('1 Profile');
  });

  test('the keyboard turns the slides, and a shorter list opens on its first one', async ({ page }) => {
    await openBench(page, 'ItemCarousel');
    const cards = page.getByRole('list', { name: 'Cards' });
    await cards.press('ArrowRight');
    await expect(status(page)).toHaveText('1');
    // The fourth slide has position 3. The shorter list no longer has it, so the carousel must go
    // back to 0 and scroll to its start.
    await page.getByRole('button', { name: '4', exact: true }).click();
    await expect(status(page)).toHaveText('3');
    await page.getByRole('button', { name: '→ 2' }).click();
    await expect(status(page)).toHaveText('0');
    await expect(cards).toHaveJSProperty('scrollLeft', 0);
  });
});

test.describe('on a phone', () => {
  test.use({ hasTouch: true, isMobile: true, viewport: { width: 390, height: 844 } });

  test('a tap on a date is one on the phone’s own input', async ({ page }) => {
    await openBench(page, 'DatePickerExt');
    const field = page.getByRole('button', { name: 'FORMAT7' });
    const box = (await field.boundingBox())!;
    await page.touchscreen.tap(box.x + 20, box.y + 20);
    // The tap must leave the focus on a native input rather than on the button that it was aimed
    // at.
    const input = page.locator('input:focus');
    await expect(input).toHaveAttribute('type', 'date');
    // fill() takes the value of a date input as year, month and day, whatever the browser
    // displays.
    await input.fill('2024-03-17');
    await expect(field).toHaveText('17 Mar 2024');
  });

  test('a slow swipe over a tenth of a slide goes on', async ({ page }) => {
    await openBench(page, 'ItemCarousel');
    const box = (await page.getByRole('list', { name: 'Cards' }).boundingBox())!;
    // A drag of 70 pixels is less than a fifth of the 390 pixel window, yet must end on position 1
    // instead of springing back to 0.
    await drag(page, { x: 250, y: box.y + 60 }, -70);
    await expect(page.getByRole('status')).toHaveText('1');
  });
});

test('an average is said as people say it', async ({ page }) => {
  await openBench(page, 'RatingBox', 'language=de');
  // German writes the decimal with a comma, and `exact` rules out further words around the
  // average.
  await expect(page.getByRole('img', { name: '4,3 von 5', exact: true })).toBeVisible();
});

test('a QR code is drawn', async ({ page }) => {
  await openBench(page, 'QRCodeDisplay');
  const image = page.getByRole('img', { name: 'QR' });
  await expect(image).toBeVisible();
  // decode() rejects for a broken image, which fails the test before the width is compared.
  expect(
    await image.evaluate((element: HTMLImageElement) => element.decode().then(() => element.naturalWidth)),
  ).toBeGreaterThan(0);
});
