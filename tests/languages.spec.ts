/*
 * Opens the page in Bulgarian and checks the global objects that scripts of editions read: texts,
 * date formats, time zones and translated codes.
 */
import { expect, test } from './support/fixtures';

test('scripts of editions find the texts, formats and time zones of the page’s language', async ({
  page,
  openHome,
}) => {
  await openHome(page, { language: 'bg' });
  const read = (expression: string) => page.evaluate(expression);
  // The time zones arrive after the start, so the checks below have to wait for them.
  await expect.poll(() => read('window.$local?.timezones?.length')).toBe(348);
  expect(await read('[$local.save, $local.de, $local._defaultTimeFormat]')).toEqual(['Запази', 'Deutsch', 'HH:mm']);
  expect(await read('$local.timezones.find((zone) => zone.tz === "Europe/Sofia").text')).toMatch(/ - София$/);
  expect(await read('vemo.offlineModeMessage === $local.offlineModeMessage')).toBe(true);
  expect(await read('$dh.FORMAT1')).toBe('d MMM yyyy');
  expect(await read('vemo.nomenclature.getText("sex", "1, 2")')).toBe('Мъж, Жена');
});
