/*
 * Runs `claimLinkedVoucher` against doubles that write to one log, so each case checks which steps
 * happen and in which order.
 */
import { expect, test } from 'vitest';
import { texts } from '../localization';
import { fakeServices } from '../shell/fake-services';
import { RequestError } from '../shell/requests/request-error';
import type { Voucher } from './model/payment-settings';
import { claimLinkedVoucher } from './voucher-link';

const voucher = { voucherCode: 'HEALTH-5' } as Voucher;

// A used-up voucher still opens the screen, but without the message of success. After a rejection
// nothing opens: a 404 becomes the text for an unknown voucher, while other errors pass through
// unchanged.
test.each<[string, () => Promise<Voucher | undefined>, string[]]>([
  ['good', async () => voucher, ['profile', 'vouchers', 'added']],
  ['used up', async () => undefined, ['profile', 'vouchers']],
  ['unknown', () => Promise.reject(new RequestError('server error', 404)), ['rejects: not found']],
  ['met by a refusal', () => Promise.reject(new RequestError('refused', 403)), ['rejects: refused']],
])('a linked voucher that is %s', async (_case, ClaimVoucher, expected) => {
  Object.assign(texts, { addVoucherSuccess: 'added', voucherNotFound: 'not found' });
  const log: string[] = [];
  const services = fakeServices({
    dialogs: { showMessage: async (message) => void log.push(String(message)) },
    moduleService: { defaultViewReady: Promise.resolve() },
    navigation: { goBackToFirstAndWait: async () => {} },
    sectionService: { switchToSection: (section) => void log.push(section) },
    viewService: { holdSection: () => false },
    voucherService: { ClaimVoucher },
  });
  const claim = claimLinkedVoucher(services, 'HEALTH-5', async () => void log.push('vouchers'));
  // Puts the rejection in the same log, which also proves that no section was opened before it.
  await claim.catch((error) => log.push(`rejects: ${error}`));
  expect(log).toEqual(expected);
});
