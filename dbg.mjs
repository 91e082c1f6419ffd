/*
 * Opens each address from the command line in a phone-sized Chromium whose storage refuses access.
 * Prints the console, the page's errors, the address reached and the start of the visible text. A
 * service must already listen on port 4300, because a new patient is created there first.
 */
import { chromium } from '@playwright/test';
import { findQuickChromium } from '/work/main/build/browsers.mjs';
const browser = await chromium.launch({ executablePath: findQuickChromium() });
const ctx = await browser.newContext({ viewport: { width: 390, height: 844 }, userAgent: 'Mozilla/5.0 (Linux; Android 14; Pixel 7) AppleWebKit/537.36 (KHTML, like Gecko) Chrome/130 Mobile Safari/537.36' });
const page = await ctx.newPage();
page.on('console', m => console.log('C', m.text().slice(0,300)));
page.on('pageerror', e => console.log('E', e.stack?.slice(0,600)));
const patient = await (await fetch('http://127.0.0.1:4300/control/patients',{method:'POST',headers:{'Content-Type':'application/json'},body:'{}'})).json();
// Runs before the scripts of each page, so these meet the refusing storage from their first
// access.
await page.addInitScript(() => {
  const refuse = () => { throw new Error('denied'); };
  for (const method of ['getItem','setItem','removeItem','key','clear']) Storage.prototype[method] = refuse;
  Object.defineProperty(Storage.prototype, 'length', { get: refuse });
  indexedDB.open = refuse;
});
for (const url of process.argv.slice(2)) {
  await page.goto(url.replace('{id}', patient.id)); await page.waitForTimeout(2500);
  console.log(page.url()); console.log((await page.locator('body').innerText()).slice(0,300));
}
await browser.close();
