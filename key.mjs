/*
 * Walks through the profile page by keyboard alone and prints after each key which element has the
 * focus. The keys build on each other: each Enter acts on whatever the Tabs before it have
 * reached. A service must already listen at `origin`.
 */
import { chromium } from '@playwright/test';
import { findQuickChromium } from './build/browsers.mjs';
const origin='http://127.0.0.1:8470';
const browser = await chromium.launch({ executablePath: findQuickChromium() });
const patient = await (await fetch(origin+'/control/patients',{method:'POST',headers:{'Content-Type':'application/json'},body:'{}'})).json();
const page = await (await browser.newContext({viewport:{width:1280,height:800}})).newPage();
page.on('pageerror', e=>console.log('ERR',e.message));
// The target is encoded because it has its own `?` and `#`. Otherwise `#tabstrip-profile` would
// become the fragment of the outer address and not reach the service.
await page.goto(`${origin}/control/patients/${patient.id}/open?target=${encodeURIComponent('/m/?desktop=1#tabstrip-profile')}`);
await page.locator('#profile-family').waitFor();
await page.waitForTimeout(800);
const where = () => page.evaluate(() => { let e=document.activeElement; while(e?.shadowRoot?.activeElement) e=e.shadowRoot.activeElement; const host=document.activeElement; return `${host.tagName}#${host.id} "${(host.getAttribute('aria-label')||host.textContent||'').trim().slice(0,40)}"`; });
const log = async (n) => console.log(n.padEnd(26), await where());
const press = async (k,w=150) => { await page.keyboard.press(k); await page.waitForTimeout(w); };
await log('start');
// Stops as soon as the family row has the focus, after 16 Tabs at the latest.
for (let i=0;i<16;i++){ await press('Tab',40); await log('Tab'); if ((await where()).includes('Family') && (await where()).includes('profile-family')) break; }
await press('Enter',1200); await log('Enter → list');
for (let i=0;i<3;i++){ await press('Tab',60); await log('Tab'); }
await press('Enter',1200); await log('Enter → details');
for (let i=0;i<2;i++){ await press('Tab',60); await log('Tab'); }
await press('Enter',500); await log('Enter → menu');
await press('Tab',60); await log('Tab');
await press('Escape',400); await log('Escape');
// Opens the menu again only if Escape has given the focus back to its button.
await press('Enter',500); await log('Enter → menu');
await press('Enter',1500); await log('Enter → first action');
await press('Tab',60); await log('Tab');
await page.keyboard.press('Alt+ArrowLeft'); await page.waitForTimeout(1200); await log('back');
await page.keyboard.press('Alt+ArrowLeft'); await page.waitForTimeout(1200); await log('back');
await browser.close();
