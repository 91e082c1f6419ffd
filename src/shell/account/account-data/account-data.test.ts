/*
 * Checks the export of personal data: repeated presses, the addresses accepted and the text shown
 * when the service asks the user to wait. The address table also runs `containsEmail`, which the
 * feedback form uses, to pin down where the two checks differ.
 */
import { expect, test, vi } from 'vitest';
import { texts } from '../../../localization';
import { fakeServices } from '../../fake-services';
import { containsEmail } from '../../helpers/email';
import { AccountDataViewModel } from './account-data-view-model';

vi.stubGlobal('featuresConfig', {});

test('an export that was asked for by two quick presses is taken on once', async () => {
  const getJSON = vi.fn(async () => ({}));
  const showMessage = vi.fn();
  const viewModel = new AccountDataViewModel(
    fakeServices({
      dialogs: { showMessage },
      navigation: { guardSlowPromise: async (work) => void (await work) },
      requests: { getJSON: getJSON as never },
    }),
  );
  viewModel.email = 'ann@example.com';
  const send = () => viewModel.sendExportLink();
  // The first call marks itself as sending before its first `await`, so the second returns without
  // a request or a message. The mark is cleared at the end, which lets the later third press
  // through.
  await Promise.all([send(), send()]);
  expect([getJSON.mock.calls.length, showMessage.mock.calls.length]).toEqual([1, 1]);
  await send();
  expect(getJSON).toHaveBeenCalledTimes(2);
});

// The export needs the whole text to be an address, while feedback looks for one inside it.
// Capitals fail the second check, so the feedback form converts its input to lower case first.
test.each([
  ['ann@example.com', true, true],
  ['ANN@EXAMPLE.COM', true, false],
  ['it is ann@example.com', false, true],
  ['"ann lee"@example.com', true, false],
  ['ann@[10.0.0.1]', true, false],
  ['ann@example', false, false],
  ['ann..lee@example.com', false, true],
  ['ann@example.c', false, true],
  // Browsers convert a Cyrillic domain to this form, so it must be accepted.
  ['ann@xn--80a1acny.xn--90ae', true, true],
])('%s: an export goes there: %s, a feedback may name it: %s', (text, isForExport, isInFeedback) => {
  expect(new AccountDataViewModel(fakeServices({})).validateEmail(text)).toBe(isForExport);
  expect(containsEmail(text)).toBe(isInFeedback);
});

test.each([
  [1, 'Please try again in 1 hour'],
  [5, 'Please try again in 5 hours'],
])('an export that has to wait %i: "%s"', async (diff, expected) => {
  Object.assign(texts, { exportRequestInProg: 'Please try again in', hour: 'hour', hours: 'hours' });
  const showMessage = vi.fn();
  const services = fakeServices({
    dialogs: { showMessage },
    navigation: { guardSlowPromise: async () => {} },
    requests: { getJSON: async <T>() => ({ err: true, diff }) as T },
  });
  const viewModel = new AccountDataViewModel(services);
  viewModel.email = 'ann@example.com';
  await viewModel.sendExportLink();
  // The unit follows the number: 1 gives "hour", 5 gives "hours". The single argument also shows
  // that the success message, which has a title, was not used.
  expect(showMessage.mock.calls).toEqual([[expected]]);
});
