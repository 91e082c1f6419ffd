// Takes the pictures of the README from a running demo: node docs/pictures/take.mjs http://localhost:8080
import { fileURLToPath } from 'node:url';
import { chromium, devices } from '@playwright/test';
import sharp from 'sharp';
import { findChromium } from '../../build/browsers.mjs';

const [address = 'http://localhost:8080'] = process.argv.slice(2);
const browser = await chromium.launch({ executablePath: findChromium() });

/** Signs a new demo patient in, opens the first conversation with a doctor, and writes its picture. */
async function take(name, options) {
  const page = await browser.newPage({ ...options, locale: 'en-GB', reducedMotion: 'reduce' });
  await page.goto(`${address}/demo`);
  await page.locator('#sectionTabStrip').getByText('Messages').click();
  await page.locator('#tabstrip-messages .thread-row', { hasText: 'Weber' }).click();
  await page.locator('#doctor-thread .message').last().waitFor();
  // Closes the notice about a message from the support team, which each new demo patient gets.
  await page.locator('.popup-close').click();
  await page.locator('.popup').waitFor({ state: 'detached' });
  await page.waitForLoadState('networkidle');
  const picture = await page.screenshot();
  const file = fileURLToPath(new URL(`${name}.png`, import.meta.url));
  await sharp(picture).png({ palette: true, effort: 10 }).toFile(file);
  await page.close();
}

await take('phone', { ...devices['Pixel 7'], viewport: { width: 390, height: 844 }, deviceScaleFactor: 2 });
await take('desktop', { viewport: { width: 1280, height: 800 } });
await browser.close();
