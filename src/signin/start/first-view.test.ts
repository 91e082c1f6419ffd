/*
 * Checks the order in which `getInitialView` weighs a waiting form, an invitation and the last way
 * of signing in. Each row sets global variables, the stored provider, the query and a cookie text,
 * then names the expected view.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { fakeSignInServices } from '../services';
import { openTestPage } from '../test-page';
import { getInitialView } from './first-view';

afterEach(() => vi.unstubAllGlobals());

const form = { id: '1', type: 'beforeLogin' };

// The two invitation rows differ only in `precreationData`. '%7B%7D' is '{}', a text that isn't
// empty, so the main view wins over Google. Without it the code alone doesn't count, and the
// stored provider decides.
test.each<[string, Record<string, unknown>, string, string, string]>([
  ['nothing known', {}, '', '', '#login-main'],
  ['a form to fill in', { beforeLoginForm: form }, '', '', '#before-login-form'],
  ['a form, but messages wait', { beforeLoginForm: form }, '', 'appRequest-open-unread-messages=1', '#login-main'],
  ['a last sign-in', { provider: 'google' }, '', '', '#google'],
  ['a last sign-in without an account', { provider: 'anonymous' }, '', '', '#login-main'],
  ['a partner', { provider: 'nobrix', nobrixURL: 'https://partner.example' }, '', '', '#nobrix'],
  ['a partner whose address is not known', { provider: 'nobrix' }, '', '', '#login-main'],
  ['an invitation', { provider: 'google' }, '?familyInvitationCode=1&precreationData=%7B%7D', '', '#login-main'],
  ['a code without data', { provider: 'google' }, '?familyInvitationCode=1', '', '#google'],
])('with %s the page opens on the right view', (_known, { provider, ...values }, query, cookie, view) => {
  openTestPage(`https://app.example/m-login/${query}`);
  // Sets `beforeLoginForm` to undefined first, and a row that has a form overrides it. `provider`
  // was taken out, because it belongs in the storage.
  for (const [name, value] of Object.entries({ beforeLoginForm: undefined, ...values })) vi.stubGlobal(name, value);
  if (provider) localStorage.setItem('provider', String(provider));
  const services = fakeSignInServices({
    mfaController: { setup: { shouldRevokeDevices: false } },
    appRequests: { getAppRequest: (name) => (cookie.includes(name) ? '1' : '') },
    specificService: { getCustomInitialView: () => undefined },
  });
  expect(getInitialView(services)).toBe(view);
});
