/*
 * Checks when a voucher counts as valid, who accepts it, and how using or claiming one changes the
 * user data. `open` builds a service around one `user` object, which the tests also read or
 * replace to see what was stored.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { config } from '../config';
import { texts } from '../localization';
import { fakeServices } from '../shell/fake-services';
import { RequestError } from '../shell/requests/request-error';
import type { Voucher } from './model/payment-settings';
import { VoucherService } from './voucher-service';

const bought: Voucher = {
  voucherCode: 'HEALTH-5',
  voucherPolicy: 'p1',
  remainingCount: 2,
  consultationsCount: 5,
  expiryDate: '2030-12-31',
};

/**
 * Copies the voucher, because `UseVoucher` lowers `remainingCount` in place and would otherwise
 * change `bought` for later tests.
 */
function open(patientVoucher?: Voucher, answer: unknown = {}) {
  const postJSON = vi.fn(async () => answer);
  const user = { customData: { patientVoucher: patientVoucher && { ...patientVoucher } } };
  return { postJSON, service: new VoucherService(fakeServices({ requests: { postJSON } as object, user })), user };
}

beforeEach(() => {
  // The table below sets this shared flag to true, so it is reset before each case.
  config.isWhiteLabel = false;
  texts.enterCode = 'Please enter a voucher code';
});

const policy = (voucher_policy: string) => ({ voucher_policy });

// The two booleans are the results outside and inside a clinic's edition. The edition lifts only
// the comparison of policies, not the validity. A count of null is valid, as only 0 means used up.
test.each<[string, Partial<Voucher> | undefined, { voucher_policy: string }[] | undefined, boolean, boolean]>([
  ['valid', {}, [policy('p2'), policy('p1')], true, true],
  ['valid, with another policy than the doctor’s,', {}, [policy('p2')], false, true],
  ['valid, at a doctor without vouchers,', {}, undefined, false, true],
  ['without a count', { remainingCount: null }, [policy('p1')], true, true],
  ['used up', { remainingCount: 0 }, [policy('p1')], false, false],
  ['expired', { expired: true }, [policy('p1')], false, false],
  ['missing', undefined, [policy('p1')], false, false],
])('a voucher that is %s', (_case, change, accepted, isAccepted, isAcceptedByEdition) => {
  const { service } = open(change && { ...bought, ...change });
  expect(service.IsVoucherAccepted(accepted)).toBe(isAccepted);
  config.isWhiteLabel = true;
  expect(service.IsVoucherAccepted(accepted)).toBe(isAcceptedByEdition);
});

test('the last consultation uses the voucher up at once; a refused payment uses nothing', async () => {
  const { postJSON, service } = open({ ...bought, remainingCount: 1 });
  postJSON.mockRejectedValueOnce(new RequestError('Not now', 400));
  await expect(service.UseVoucher({ shareId: 's1' })).rejects.toThrow('Not now');
  // The rejection skips the decrement, so the count is still 1. The accepted payment then lowers
  // it to 0, which ends the validity without a reload.
  expect(service.GetValidVoucher()?.remainingCount).toBe(1);
  await service.UseVoucher({ shareId: 's1' });
  expect(service.GetValidVoucher()).toBeUndefined();
  expect(postJSON).toHaveBeenLastCalledWith('usePatientVoucher', { shareId: 's1' });
});

test('a claimed voucher replaces the old one, also when nothing is left on it', async () => {
  const { service, user } = open(bought, { ...bought, voucherCode: 'NEW', remainingCount: 0 });
  // Undefined describes only the validity; the new voucher is stored all the same.
  expect(await service.ClaimVoucher('NEW')).toBeUndefined();
  expect(user.customData.patientVoucher?.voucherCode).toBe('NEW');
});

test('a claimed voucher is there though the user data was read anew meanwhile', async () => {
  const { service, user } = open({ ...bought, remainingCount: 0 }, bought);
  const claim = service.ClaimVoucher('HEALTH-5');
  // Replaces the object while the request is under way. Had the service kept the old one, the
  // answer would land there, and the count of 0 here would make the claim resolve with undefined.
  user.customData = { patientVoucher: { ...bought, remainingCount: 0 } };
  expect(await claim).toEqual(bought);
});

test('an empty code asks for one and sends nothing', async () => {
  const { postJSON, service } = open();
  await expect(service.ClaimVoucher('')).rejects.toThrow('Please enter a voucher code');
  expect(postJSON).not.toHaveBeenCalled();
});
