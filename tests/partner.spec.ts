/*
 * Checks on a wide screen that the logo requests the booking partner's redirect page, with its
 * fields packed into one base64 parameter.
 */
import { expect, test } from './support/fixtures';

test.skip(({ isMobile }) => isMobile, 'only a wide screen has the logo');

test('the logo leads to the booking partner where a country books there', async ({ page, openHome }) => {
  // Appended to the real script, the settings run last and so replace its values.
  await page.route('**/config.js', async (route) => {
    const script = await (await route.fetch()).text();
    const settings = `fixedCountryCode = 'bg'; featuresConfig = { ordavioIntegrationEnabled: true };`;
    await route.fulfill({ contentType: 'text/javascript', body: `${script};${settings}` });
  });
  await openHome(page);
  // The wait begins before the press, because the request could otherwise pass unnoticed.
  const redirect = page.waitForRequest('**/ordavio-redirect?param=*');
  await page.getByRole('button', { name: 'Vemora' }).click();
  const param = new URL((await redirect).url()).searchParams.get('param')!;
  // A "+" in a query is read as a blank, so it is restored.
  const text = Buffer.from(param.replaceAll(' ', '+'), 'base64').toString();
  expect(text).toMatch(/^privateKey=.+&mail=.+@.+&page=&country=bg$/);
  await expect(page.getByRole('heading', { name: 'Book an appointment' })).toBeVisible();
});
