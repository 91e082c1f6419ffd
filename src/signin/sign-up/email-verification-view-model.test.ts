/*
 * Tests the two view models that check an e-mailed code, with fake services in place of the
 * network. The tests look at three results: the problem shown at the code field, the message on
 * the page, and whether "done" is raised. The stored flag `emailVerificationWaiting` is set before
 * each test. It must survive each failed attempt and vanish after a successful one.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { texts } from '../../localization';
import english from '../../localization/texts/signin/en';
import { Messages } from '../page/messages';
import { fakeSignInServices } from '../services';
import { ReplyError, SignInError } from '../sign-in-error';
import { storedHere } from '../stored-keys';
import { openTestPage } from '../test-page';
import { EmailVerificationViewModel } from './email-verification-view-model';
import { UnconfirmedAccountViewModel } from './unconfirmed-account-view-model';

beforeEach(() => {
  openTestPage('https://app.example/m-login/');
  // Fills the shared `texts` object in place, so that the view models, which read the same object,
  // produce exactly the strings of `english`.
  Object.assign(texts, english, { _language: 'en' });
  storedHere.emailVerificationWaiting.write('true');
});

const refusal = (responseText: string) => new ReplyError('refused', { status: 400, responseText });

/**
 * Uses the real `Messages`, so that a test can read the text the user would see. `verifyEmail`
 * decides how the service answers.
 */
function createModel(verifyEmail: (code: string) => Promise<unknown>) {
  const reports = { trackLoginError: vi.fn() };
  const messages = new Messages(fakeSignInServices({ reports }));
  const visitor = { email: 'anna@example.com', updateCode: vi.fn() };
  const services = fakeSignInServices({ accounts: { verifyEmail }, messages, visitor });
  return { messages, visitor, model: new EmailVerificationViewModel(services, true) };
}

// The last two columns are the text at the field and the text on the page. Exactly one is filled
// in each row: a refusal with a known code belongs to the field, everything else to the page.
test.each<[string, unknown, string, string]>([
  ['a wrong code', refusal('{"code":"CodeMismatchException"}'), english.clientIncorrectVerificationCode, ''],
  ['too many tries', refusal('{"code":"MaxRetriesException"}'), english.clientFortgotPasswordLimitExceeded, ''],
  ['an unreadable answer', refusal('<html>'), '', english.clientGeneralError],
  ['no connection', new SignInError('NetworkingError'), '', english.clientConnectionError],
])('%s is said once, and a reload still waits for the code', async (_case, error, atField, onPage) => {
  const { messages, model } = createModel(() => Promise.reject(error));
  model.code = '123456';
  await model.next();
  expect([model.problemWith('code'), messages.text]).toEqual([atField, onPage]);
  expect(storedHere.emailVerificationWaiting.read()).toBe('true');
});

test('a code is complete with six characters, and is checked once', async () => {
  const verifyEmail = vi.fn(async () => ({}));
  const { model, visitor } = createModel(verifyEmail);
  const done = vi.fn();
  model.bind('done', done);
  // Six characters as typed, but only five without the space, so the code counts as incomplete and
  // no request is made. Below, ' 123456 ' is sent as '123456'.
  model.code = '12345 ';
  await model.next();
  expect(model.problemWith('code')).toBe(english.clientEmptyVerificationCode);
  expect(storedHere.emailVerificationWaiting.read()).toBe('true');
  model.code = ' 123456 ';
  await model.next();
  expect(verifyEmail.mock.calls).toEqual([['123456']]);
  expect(visitor.updateCode).toHaveBeenCalledWith('123456');
  expect(storedHere.emailVerificationWaiting.read()).toBeUndefined();
  expect(done).toHaveBeenCalledOnce();
});

test('whoever has finished their account on another device reads so in place of another code', async () => {
  const emailCodeVerification = vi.fn(async () => ({}));
  // The fake look-up reads this variable at each call, so setting it to true later acts as if the
  // account had been finished elsewhere in the meantime.
  let found = false;
  const messages = new Messages(fakeSignInServices({ reports: { trackLoginError: () => {} } }));
  const accounts = { emailCodeVerification, checkAmazonAccount: async () => ({ found }) };
  const model = new EmailVerificationViewModel(
    fakeSignInServices({ accounts, messages, visitor: { email: 'anna@example.com' } }),
  );
  await model.sendAgain();
  expect([emailCodeVerification.mock.calls.length, messages.text]).toEqual([1, '']);
  model.hideResend = false;
  found = true;
  await model.sendAgain();
  // The count is still 1: the second request found the account, so it showed the message and sent
  // no e-mail.
  expect([emailCodeVerification.mock.calls.length, messages.text]).toEqual([1, english.clientUsernameExists]);
});

test('a code whose answer was lost has confirmed the account all the same', async () => {
  const refuse = (code: string) => () => Promise.reject(Object.assign(new Error(code), { code }));
  // `mockImplementationOnce` applies to the first call only. `confirmAccount` loses its connection
  // once and then refuses the code each time; `loginCognitoUser` finds the account unconfirmed
  // once and then succeeds.
  const keys = {
    confirmAccount: vi.fn(refuse('CodeMismatchException')).mockImplementationOnce(refuse('NetworkingError')),
    loginCognitoUser: vi.fn(async () => ({})).mockImplementationOnce(refuse('UserNotConfirmedException')),
  };
  const model = new UnconfirmedAccountViewModel(
    fakeSignInServices({
      identity: { load: async () => keys as never },
      messages: { showError: () => {} },
      visitor: { email: 'anna@example.com', password: 'Password1', updateCode: () => {} },
    }),
  );
  const done = vi.fn();
  model.bind('done', done);
  model.code = '123456';
  // The first attempt ends with the lost connection and leaves the field without a problem. In the
  // second, the code is refused and the sign-in fails too, so the refusal is shown.
  for (const problem of ['', english.clientIncorrectVerificationCode]) {
    await model.next();
    expect([model.problemWith('code'), done.mock.calls.length]).toEqual([problem, 0]);
  }
  // The code is refused again, but now the sign-in succeeds. That proves the account is confirmed,
  // so the step is done despite the refusal.
  await model.next();
  expect(done).toHaveBeenCalledOnce();
});
