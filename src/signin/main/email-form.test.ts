/*
 * Checks where an entered e-mail address leads, both on the main view and on the plain
 * `EmailForm`. The server, navigation and visitor are fakes, whereas messages, entry checks and
 * account views are real, so the expected texts are those that a visitor would read. Each case
 * submits the form once and compares the ids of the opened views or the message at the field.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { texts } from '../../localization';
import english from '../../localization/texts/signin/en';
import { EntryChecks } from '../page/entry-checks';
import { Messages } from '../page/messages';
import type { EmailLookUp } from '../server/accounts';
import { fakeSignInServices, type SignInServices } from '../services';
import { AccountViews } from '../sign-up/account-views';
import { openTestPage } from '../test-page';
import { EmailForm } from './email-form';
import { LoginMainViewModel } from './login-main-view-model';

beforeEach(() => {
  openTestPage('https://app.example/m-login/');
  Object.assign(texts, english, { _language: 'en' });
});
afterEach(() => vi.unstubAllGlobals());

/**
 * `reply` overrides a look-up that finds nothing. `flag` answers every feature flag, and `mail`
 * stands in for sending the code.
 */
function createServices(reply: Partial<EmailLookUp>, { flag = false, mail = async () => ({}) } = {}) {
  const opened: string[] = [];
  const services: SignInServices = fakeSignInServices({
    accounts: {
      checkAmazonAccount: vi.fn(async () => ({ found: false, ...reply })),
      emailCodeVerification: mail,
    },
    languageService: { userLanguageName: 'English' },
    navigation: {
      navigate: ({ view }) => opened.push(typeof view === 'string' ? view : view.id),
      open: async (id) => void opened.push(id),
    },
    reports: { trackError: vi.fn(), trackLoginError: vi.fn() },
    signUp: { reset: vi.fn() },
    visitor: { email: 'anna@example.com', updateEmail: vi.fn(), getFeatureFlag: () => flag },
  });
  // These three take the finished `services` object, so they can only be added after it exists.
  services.messages = new Messages(services);
  services.checks = new EntryChecks(services);
  services.accountViews = new AccountViews(services);
  return { services, opened };
}

const google = { email: 'anna@example.com', provider: 'google' } as const;

// The last two columns are the results of `LoginMainViewModel` and `EmailForm`. The main view
// opens a sign-in view for an existing account, where `EmailForm` refuses the address. A waiting
// profile is refused by both, because the main view passes that reply on to its base class.
test.each<[string, Partial<EmailLookUp>, string, string]>([
  ['no account', {}, '#password', '#password'],
  ['an account with a password', { found: true }, '#email-found', english.clientUsernameExists],
  ['an account of another provider', { foundExistingAccount: google }, '#account-exists', english.clientUsernameExists],
  ['a waiting profile', { tempAccount: true }, english.clientUsernameExists, english.clientUsernameExists],
  ['an address to prove', { requiresEmailVerification: true }, '#email-verification', '#email-verification'],
])('%s: where signing in and signing up lead', async (_found, reply, signIn, signUp) => {
  for (const [Form, expected] of [
    [LoginMainViewModel, signIn],
    [EmailForm, signUp],
  ] as const) {
    const { services, opened } = createServices(reply);
    const form = new Form(services);
    // The spaces and capitals prove that the address is normalized before the look-up.
    form.email = '  Anna@Example.com ';
    await form.next();
    expect(services.accounts.checkAmazonAccount).toHaveBeenCalledWith('anna@example.com');
    // Joins the opened views with the message at the field and drops an empty message, so exactly
    // one outcome may occur: a view or a refusal.
    expect([...opened, form.problemWith('email')].filter(Boolean)).toEqual([expected]);
  }
});

test('an unusable address is refused where it stands, and nobody is asked', async () => {
  const { services, opened } = createServices({});
  const form = new EmailForm(services);
  form.email = 'anna@example';
  await form.next();
  expect(form.problemWith('email')).toBe(english.clientEnterValidEmail);
  expect(services.accounts.checkAmazonAccount).not.toHaveBeenCalled();
  expect(opened).toEqual([]);
});

test('a code that can not be sent keeps nobody out', async () => {
  const mail = async () => Promise.reject(new Error('no mail today'));
  // The flag is on so that a code is attempted although the reply doesn't require one.
  const { services, opened } = createServices({}, { flag: true, mail });
  const form = new EmailForm(services);
  form.email = 'anna@example.com';
  await form.next();
  expect(opened).toEqual(['#password']);
  expect(services.reports.trackError).toHaveBeenCalledOnce();
  // No waiting verification may remain in the storage, since the visitor has gone on to the
  // password without a code.
  expect(sessionStorage.getItem('emailVerificationWaiting')).toBeNull();
});

test('a form that has to be filled in first opens first', async () => {
  // `loginForms` holds no answers here, so the required form comes before the password view.
  vi.stubGlobal('beforeLoginForm', { isRequired: true });
  const { services, opened } = createServices({});
  const form = new EmailForm(services);
  form.email = 'anna@example.com';
  await form.next();
  expect(opened).toEqual(['#before-login-form']);
});
