/*
 * Covers how `Messages` turns an error into one text and decides whether to report it. The table
 * passes each error through `showError` of a new instance; the other tests cover repeated errors
 * and the language of the password rules. The tests share the `texts` object and one reporting
 * mock, so both are reset before each test.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { texts } from '../../localization';
import english from '../../localization/texts/signin/en';
import { MissingPrivateKeyError } from '../../platform/private-key/private-key-error';
import { MissingFileError } from '../../shell/helpers/missing-file';
import { fakeSignInServices } from '../services';
import { ServerTextError, SignInError } from '../sign-in-error';
import { Messages } from './messages';

const trackLoginError = vi.fn();
/**
 * Builds an error as the user pool gives it: a plain `Error` with a `code`. The message matters
 * too, because for some codes it selects or supplies the text.
 */
const ofPool = (code: string, message = 'said by the pool') => Object.assign(new Error(message), { code });

beforeEach(() => {
  trackLoginError.mockClear();
  Object.assign(texts, english, { _language: 'en' });
});

// Each row holds the error, the text shown and whether it is reported. An error without a known
// code gets the general text and is reported. That includes "amazon_user_not_existing" below,
// which stands in the message and not in `code`.
test.each<[unknown, string, boolean]>([
  [new ServerTextError('Please call us.'), 'Please call us.', false],
  [new SignInError('NetworkingError'), english.clientConnectionError, false],
  [new TypeError('Failed to fetch dynamically imported module: a.js'), english.clientConnectionError, false],
  [new MissingFileError('a.js'), english.clientConnectionError, false],
  [new SignInError('vemora_login_error', 'Incorrect code'), 'Incorrect code', false],
  [new SignInError('mfa_login_cancel'), '', false],
  [new SignInError('vemora_terms_not_accepted'), '', false],
  [ofPool('NotAuthorizedException'), english.clientUsernameOrPasswordIncorrect, false],
  [ofPool('NotAuthorizedException', 'Password attempts exceeded'), english.clientFortgotPasswordLimitExceeded, false],
  [ofPool('InvalidPasswordException', 'Add a digit'), 'Add a digit', false],
  [new SignInError('UsernameExistsException'), english.clientUsernameExists, true],
  [
    new MissingPrivateKeyError('x'),
    'Error (104) occurred. Please contact Vemora by email support@vemora.example',
    true,
  ],
  [new Error('amazon_user_not_existing'), english.clientGeneralError, true],
  [undefined, english.clientGeneralError, true],
])('%s is said as "%s"', (error, text, isReported) => {
  const messages = new Messages(fakeSignInServices({ reports: { trackLoginError } }));
  messages.showError(error);
  expect(messages.text).toBe(text);
  expect(trackLoginError).toHaveBeenCalledTimes(isReported ? 1 : 0);
});

// The first call stores the error object in a `WeakSet`. The second finds it there and returns
// early, so the text stays empty after `hide` and no second report is sent.
test('a failure that passes through several hands is said and reported once', () => {
  const messages = new Messages(fakeSignInServices({ reports: { trackLoginError } }));
  const error = new Error('unexpected');
  messages.showError(error);
  messages.hide();
  messages.showError(error);
  expect(messages.text).toBe('');
  expect(trackLoginError).toHaveBeenCalledOnce();
});

test('outside the English page the rules for passwords are not quoted', () => {
  // Replaces the English values set before the test. With "de", the pool's own message must give
  // way to the translated text.
  Object.assign(texts, { _language: 'de', clientInvalidPasswordPolicy: 'Bitte ein sichereres Passwort' });
  const messages = new Messages(fakeSignInServices({}));
  messages.showError(ofPool('InvalidPasswordException'));
  expect(messages.text).toBe('Bitte ein sichereres Passwort');
});
