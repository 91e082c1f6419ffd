/*
 * Opens addresses and left-over requests that a stranger could have prepared, and checks that they
 * do no harm. Each row of the list becomes a test with the same steps: set the cookie if there is
 * one, open the address, wait until the application has started, then look for traces. Such traces
 * are a variable set by a script, a request or target on another site, and planted keys in the
 * browser's storage.
 */
import { expect, test } from './support/fixtures';

test.skip(({ isMobile }) => isMobile, 'the size of the page makes no difference');

const key = { id: 'x', vemoraUserId: 'x', privateKey: 'planted', publicKey: 'planted' };
/**
 * Each secret has the same value, so one search for "planted" finds it whichever field was stored.
 */
const planted = { id: 'x', sessionCookie: 'planted', securityKey: key, newSecurityKey: key, deliveredPrivateKey: key };
const registration = (data: object) => encodeURIComponent(JSON.stringify({ ...planted, ...data }));
const emptyAccount = { newRegistrationAccount: { realEmail: '"><img src=x onerror=isHacked=1>@example.com' } };

/** Hostile links: what each tries, its address, and the value of a request that it has left in a cookie. */
const links: [string, string, string?][] = [
  ['another site', 'm-login/?target_page=%5Cevil.example'],
  ['another site behind a tab', 'm-login/?target_page=%09%2F%2Fevil.example'],
  ['another site with its scheme', 'm-login/?target_page=https%3A%2F%2Fevil.example'],
  ['a script', 'm-login/?target_page=javascript%3AisHacked%3D1'],
  ['a broken address', 'm-login/?target_page=%E0%A4%A'],
  ['data of a user with keys', 'm-login/', registration({})],
  ['the same for a new account', 'm-login/', registration(emptyAccount)],
  ['no data at all', 'm-login/', '%7Bnot-json'],
  ['a code that leaves its folder', 'email-verified/..%2F..%2Fm-logout'],
  ['markup in an invitation', 'm-login/?profileActivation&name=%3Cimg%20src%3Dx%20onerror%3DisHacked%3D1%3E'],
];

for (const [tried, address, request] of links)
  test(`a link can't lead to harm: ${tried}`, async ({ page, context, baseURL }) => {
    const { origin, hostname } = new URL(baseURL!);
    const foreign: string[] = [];
    page.on('request', (sent) => {
      // Addresses with `data:` have the origin "null" and would count as foreign, although they
      // reach no other site.
      if (new URL(sent.url()).origin !== origin && !sent.url().startsWith('data:')) foreign.push(sent.url());
    });
    if (request)
      await context.addCookies([{ name: 'appRequest-new-registration', value: request, domain: hostname, path: '/' }]);
    await page.goto(address);
    // Without these two waits, the checks could pass before the application has dealt with the
    // address or the cookie at all.
    await expect(page.locator('#app-starting')).toBeHidden();
    await expect(page.getByRole('heading', { level: 1 }).first()).toBeVisible();

    const { kept, isHacked, leadsTo } = await page.evaluate(() => {
      const { vemo, isHacked } = window as unknown as {
        vemo: { loginService: { getWebLocation(): string } };
        isHacked?: unknown;
      };
      // Resolving against the current address gives a relative target the site's own origin. A
      // `javascript:` address would yield "null" and fail the comparison.
      const leadsTo = new URL(vemo.loginService.getWebLocation(), location.href).origin;
      return { kept: JSON.stringify({ ...localStorage, ...sessionStorage }), isHacked, leadsTo };
    });
    expect({ isHacked, leadsTo, foreign }).toEqual({ isHacked: undefined, leadsTo: origin, foreign: [] });
    expect(kept).not.toContain('planted');
  });
