import { randomUUID } from 'node:crypto';
import type { Locator, Page } from '@playwright/test';
import type { TestPatient } from '../../service/control/contract';
import type { Control } from './control';
import { expect } from './fixtures';

export const OFFLINE = 'There is a problem with your internet connection.';

interface PageOptions {
  query?: string;
  /** settings of the deployment */
  settings?: object;
}

/** Address at which even a signed-in user signs in again. A bookmark of the sign-in page would lead them to the home
 *  page. */
export const SIGN_IN_LINK = '/m-login/?noredirect=true&link';

/** Opens the sign-in page as somebody who isn't signed in. */
export async function openSignIn(page: Page, { query = '', settings }: PageOptions = {}): Promise<void> {
  if (settings)
    await page.route('**/config.js', async (route) => {
      const response = await route.fetch();
      const body = `${await response.text()}\nObject.assign(window, ${JSON.stringify(settings)});`;
      await route.fulfill({ response, body });
    });
  await page.goto(`${SIGN_IN_LINK}&${query}`);
  await expect(page.locator('#app-starting')).toBeHidden();
}

/** Enters the patient's e-mail address and password on the sign-in page. */
export async function signIn(page: Page, { email, password }: Pick<TestPatient, 'email' | 'password'>): Promise<void> {
  await page.getByRole('textbox', { name: 'Continue with email' }).fill(email);
  await page.keyboard.press('Enter');
  await page.getByRole('textbox', { name: 'Password' }).fill(password);
  await page.keyboard.press('Enter');
}

/** Accepts the terms in a dialog. It is only shown after the activation of a profile, because no form there contains
 *  the terms. */
export const acceptTerms = (page: Page): Promise<void> =>
  page.getByRole('group', { name: 'Before you proceed' }).getByRole('button', { name: 'Accept' }).click();

export const newAddress = () => `${randomUUID().slice(0, 8)}@example.com`;

/** Enters the e-mail address for a new account on the sign-in page. */
export async function enterNewEmail(page: Page, email: string): Promise<void> {
  await page.getByRole('button', { name: 'Create an account' }).click();
  await page.locator('#sign-up').getByLabel('Continue with email').fill(email);
  await page.keyboard.press('Enter');
}

/** Enters the code from the verification mail. */
export async function proveEmail(page: Page, control: Control, email: string): Promise<void> {
  const code = page.getByLabel('Enter verification code');
  await code.waitFor();
  await code.fill((await control.codeFor(email))!);
  await page.keyboard.press('Enter');
}

/** Creates an account as far as the profile form, and resolves with that form. */
export async function beginAccount(page: Page, control: Control, email = newAddress()): Promise<Locator> {
  await enterNewEmail(page, email);
  await proveEmail(page, control, email);
  await page.getByLabel('Password', { exact: true }).fill('Good-Health-1');
  await page.getByLabel('Repeat password').fill('Good-Health-1');
  await page.keyboard.press('Enter');
  return page.locator('#essentials');
}

/** Expects that the sign-in has led to the home page. It waits until the page is visible, because a test that ends
 *  while the page loads can hang. */
export async function expectHome(page: Page): Promise<void> {
  await page.waitForURL((url) => url.pathname === '/m/');
  await expect(page.getByRole('heading', { level: 1 }).first()).toBeVisible();
}

/** Resolves when the home page knows its user: the one with this id, or any. */
export const untilHome = (page: Page, userId?: string) =>
  page.waitForFunction((expected) => {
    const { vemo } = window as unknown as { vemo?: { id?: string } };
    // Without tabs, the page is about to redirect to another edition.
    return document.querySelector('#sectionTabStrip') && vemo?.id && (!expected || vemo.id === expected);
  }, userId);

/** Makes the next request to the address fail, as without a connection. */
export const loseOnce = (page: Page, address: string) => page.route(address, (route) => route.abort(), { times: 1 });

/** Returns a function that counts the POST requests to the address since this call. */
export function countRequests(page: Page, address: string): () => number {
  let count = 0;
  page.on('request', (request) => {
    if (request.method() === 'POST' && request.url().includes(address)) count++;
  });
  return () => count;
}
