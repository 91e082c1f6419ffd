// Takes a picture of a page in a browser engine: npm run look webkit http://localhost:8080/demo picture.png 390x844
import { writeFileSync } from 'node:fs';
import { setTimeout as pause } from 'node:timers/promises';
import { chromium, devices } from '@playwright/test';
import { register } from 'tsx/esm/api';
import { engines, findChromium, isInstalled } from './browsers.mjs';
import { give } from './setup.mjs';

const [name, address, file, wish = '1280x800'] = process.argv.slice(2);
const [width, height] = wish.split('x').map(Number);
if (!file || !height || !['chromium', ...Object.keys(engines)].includes(name))
  give('npm run look chromium|firefox|webkit ADDRESS PICTURE.png [WIDTHxHEIGHT]');
if (name !== 'chromium' && !isInstalled(name)) give(`It needs these packages: ${engines[name].packages}`);

async function openChromium() {
  const browser = await chromium.launch({ executablePath: findChromium(), ignoreDefaultArgs: ['--hide-scrollbars'] });
  const page = await browser.newPage({ ...(width < 600 && devices['Pixel 7']), viewport: { width, height } });
  const errors = [];
  page.on('console', (message) => message.type() === 'error' && errors.push(message.text()));
  page.on('pageerror', (error) => errors.push(String(error)));
  return { tab: Object.assign(page, { errors, picture: () => page.screenshot() }), end: () => browser.close() };
}

register();
const { openTab } = await import('../tests/support/engines/open-tab.ts');
const { tab, end } = await (name === 'chromium' ? openChromium() : openTab(name, { width, height }));
try {
  await tab.goto(address);
  // Takes pictures until two in a row are the same. Some animations never end, so there are at most 20 tries.
  let picture;
  for (let tries = 0; tries < 20; tries++) {
    const before = picture;
    await pause(500);
    picture = await tab.picture();
    if (before?.equals(picture)) break;
  }
  writeFileSync(file, picture);
  for (const error of tab.errors) console.error(error);
} finally {
  await end();
}
