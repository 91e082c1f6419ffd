/*
 * Checks typed codes and telephone numbers, the wait between two text messages, the masking of a
 * number and the link for an authenticator app. Where a view model is tested, the test sets its
 * fields and calls its methods directly, with no screen. The clock is fake, so `Date.now()` moves
 * on when a test advances it.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { texts } from '../../localization';
import english from '../../localization/texts/signin/en';
import { fakeSignInServices } from '../services';
import { openTestPage } from '../test-page';
import { authenticatorLink } from './authenticator/mfa-authenticator-key-view-model';
import { MfaCodeViewModel } from './code/mfa-code-view-model';
import { MfaSmsCodeViewModel } from './code/mfa-sms-code-view-model';
import { MfaPhoneViewModel } from './text-message/mfa-phone-view-model';

/**
 * Shared by all tests and not cleared here. The counts in the test of the ten seconds therefore
 * need the earlier tests to show no message.
 */
const showMessage = vi.fn();
const services = fakeSignInServices({ messages: { showMessage, showError: vi.fn() } });

beforeEach(() => {
  openTestPage();
  vi.useFakeTimers();
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

// Blanks around a code are ignored by the check but stay in the `key` that is passed on. "1e5" and
// "0x10" are here because a conversion with `Number` would take them.
test.each([
  ['000000', true],
  [' 123456', true],
  ['', false],
  ['  ', false],
  ['12a456', false],
  ['123 45', false],
  ['1e5', false],
  ['0x10', false],
  ['-12345', false],
])('the code "%s" is taken: %s', (code, isTaken) => {
  const viewModel = new MfaCodeViewModel(services);
  const onNext = vi.fn();
  viewModel.bind('next', onNext);
  viewModel.code = code;
  viewModel.next();
  expect(onNext.mock.calls).toEqual(isTaken ? [[{ key: code, shouldRememberDevice: true }]] : []);
  expect(viewModel.problemWith('code') !== '').toBe(!isTaken);
});

const countries = ['Bulgaria +359', 'Germany +49', 'United Kingdom +44'];

// Columns: typed text, chosen country, expected number, expected outcome. An empty country keeps
// the preselected +359, and "none" clears the choice. An empty number means that the input is
// refused, and the outcome then describes the problem. A leading zero is dropped for +359 but kept
// for +225, and a typed "+49" wins over the preselected code.
test.each<[string, string, string, object]>([
  ['888123456', '', '+359888123456', { phoneNumberExisting: false }],
  ['0888123456', '', '+359888123456', { phoneNumberExisting: false }],
  [' 888123456 ', 'Germany +49', '+49888123456', { phoneNumberExisting: false }],
  ['', '', '', { field: 'phoneNumber' }],
  ['000', '', '', { field: 'phoneNumber' }],
  ['12', '', '', { field: 'phoneNumber' }],
  ['8881234567890', '', '', { field: 'phoneNumber' }],
  ['\u202a088 812–3456\u202c', '', '+359888123456', { phoneNumberExisting: false }],
  ['+49 (0) 151 23456789', '', '+4915123456789', { phoneNumberExisting: false }],
  ['01 23 45 67 89', 'Côte d’Ivoire +225', '+2250123456789', { phoneNumberExisting: false }],
  ['1e5', '', '', { field: 'phoneNumber' }],
  ['0x10', '', '', { field: 'phoneNumber' }],
  ['888123456', 'none', '', { field: 'selectedCodeOption' }],
])('the number "%s" behind "%s" becomes "%s"', (typed, country, phoneNumber, outcome) => {
  localStorage.setItem('countryCode', '+359');
  const viewModel = new MfaPhoneViewModel(services, { phoneNumberVerified: false }, countries);
  const onNext = vi.fn();
  viewModel.bind('next', onNext);
  viewModel.phoneNumber = typed;
  if (country) viewModel.selectedCodeOption = country === 'none' ? '' : country;
  viewModel.next();
  if (phoneNumber) expect(onNext).toHaveBeenCalledWith({ phoneNumber, phoneNumberVerified: false, ...outcome });
  else expect([onNext.mock.calls, viewModel.problem]).toEqual([[], expect.objectContaining(outcome)]);
});

// The code of the existing number, +359, has to win over the stored +44.
test.each(['888123456', '0888123456'])("the account's own number is recognised when it is typed as %s", (typed) => {
  localStorage.setItem('countryCode', '+44');
  const existing = { phoneNumber: '+359888123456', phoneNumberVerified: true };
  const viewModel = new MfaPhoneViewModel(services, existing, countries);
  expect([viewModel.selectedCodeOption, viewModel.phoneNumber]).toEqual(['+359', '888123456']);
  const onNext = vi.fn();
  viewModel.bind('next', onNext);
  viewModel.phoneNumber = typed;
  viewModel.next();
  expect(onNext).toHaveBeenCalledWith({ ...existing, phoneNumberExisting: true });
});

test('a new text message can be asked for after ten seconds', () => {
  Object.assign(texts, english);
  const viewModel = new MfaSmsCodeViewModel(services, '+359888123456');
  const onResend = vi.fn();
  viewModel.bind('resendCodeEvent', onResend);
  const press = (wait: number) => {
    vi.advanceTimersByTime(wait);
    viewModel.sendAgain();
    return [onResend.mock.calls.length, showMessage.mock.calls.length];
  };
  // The wait counts from the creation of the view model and must be exceeded: at exactly 10,000 ms
  // the user only sees the message, and 1 ms later the event is triggered. The third press comes
  // at once and is refused again.
  expect([press(10_000), press(1), press(0)]).toEqual([
    [0, 1],
    [1, 1],
    [1, 2],
  ]);
  // A failed request sets `lastSmsTime` to 0, so the press right after it triggers the event again
  // instead of showing the message.
  onResend.mockImplementation(({ failed }) => failed(new Error('offline')));
  expect([press(10_001), press(0)]).toEqual([
    [2, 2],
    [3, 2],
  ]);
  // This message is no error, so it has its own title in place of "Error".
  expect(showMessage).toHaveBeenLastCalledWith(english.clientMfaQuickSmsResend, 'Enter login code');
});

// A character is masked if at least three others follow it, so numbers of up to three characters
// stay readable.
test.each([
  ['+359888123456', '**********456'],
  ['456', '456'],
  ['5', '5'],
])('of the number %s others can read %s', (number, shown) => {
  expect(new MfaSmsCodeViewModel(services, number).censoredPhoneNumber).toBe(shown);
});

test('the link for an authenticator names the account, and nothing in the name can replace the key', () => {
  expect(authenticatorLink('Vemora MD', 'ann+1@example.com', 'KEY')).toBe(
    'otpauth://totp/Vemora%20MD:ann+1@example.com?secret=KEY&issuer=Vemora%20MD',
  );
  // With a bare "?" or "&", the address could bring its own `secret=X` into the link ahead of the
  // real key.
  expect(authenticatorLink('Vemora', 'a?secret=X&b#%@example.com', 'KEY')).toBe(
    'otpauth://totp/Vemora:a%3Fsecret=X%26b%23%25@example.com?secret=KEY&issuer=Vemora',
  );
});
