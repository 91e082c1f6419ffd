import { expect, test } from '@playwright/test';

test('scripts of editions find the texts, formats and time zones of the page’s language', async ({ page }) => {
  await page.goto('m/home.bg.html?desktop=1');
  const read = (expression: string) => page.evaluate(expression);
  await expect.poll(() => read('$local.timezones?.length')).toBe(348);
  expect(await read('[$local.save, $local.de, $local._defaultTimeFormat]')).toEqual(['Запази', 'Deutsch', 'HH:mm']);
  expect(await read('$local.timezones.find((zone) => zone.tz === "Europe/Sofia").text')).toMatch(/ - София$/);
  expect(await read('vemo.offlineModeMessage === $local.offlineModeMessage')).toBe(true);
  expect(await read('$dh.FORMAT1')).toBe('d MMM yyyy');
  expect(await read('vemo.nomenclature.getText("sex", "1, 2")')).toBe('Мъж, Жена');
});
