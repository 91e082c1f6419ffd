/*
 * Checks the texts, state and signs that `voucherDetails` derives from a voucher.
 */
import { beforeEach, expect, test } from 'vitest';
import { installTexts } from '../../localization';
import { homeTable } from '../../localization/texts/tables';
import type { Voucher } from '../model/payment-settings';
import { voucherDetails } from './voucher-details';

beforeEach(() => installTexts(homeTable('en')));

const bought: Voucher = {
  voucherCode: 'HEALTH-5',
  voucherPolicy: 'p1',
  remainingCount: 2,
  consultationsCount: 5,
  expiryDate: '2030-12-31',
};

// With 2 of 5 left, two signs are filled and three empty; expiry turns the two into crosses.
// Expired takes precedence over used up, so just one state is shown. Without a count there is no
// text and no filled sign.
test.each<[string, Partial<Voucher>, string | undefined, string, string, boolean]>([
  ['valid', {}, '2 of 5', 'active', '●●○○○', false],
  ['used up', { remainingCount: 0 }, '0', 'depleted', '○○○○○', true],
  ['expired', { expired: true }, '2 of 5', 'expired', '××○○○', true],
  ['expired and used up', { expired: true, remainingCount: 0 }, '0', 'expired', '○○○○○', true],
  ['not counted', { remainingCount: null }, undefined, 'active', '○○○○○', false],
])('a voucher that is %s', (_case, change, remaining, state, dots, allowAddNew) => {
  const details = voucherDetails({ ...bought, ...change });
  const shown = [
    details.activeState && 'active',
    details.depletedState && 'depleted',
    details.expired && 'expired',
  ].filter(Boolean);
  const signs = details.voucherConsultations.map(({ notUsed, notUsedExpired }) => {
    if (notUsed) return '●';
    return notUsedExpired ? '×' : '○';
  });
  expect([details.remainingText, shown, signs.join(''), details.allowAddNew]).toEqual([
    remaining,
    [state],
    dots,
    allowAddNew,
  ]);
});

// JavaScript reads a bare date as midnight UTC, which is still the day before in zones west of it.
// The word boundaries in the pattern keep the 1 from matching inside 11 or 31.
test('its days are those on the paper, in every time zone', () => {
  const { expiryDate, maxBookingDate } = voucherDetails({ ...bought, maxBookingDate: '2030-11-01' });
  expect([expiryDate, maxBookingDate]).toEqual([
    expect.stringContaining('31'),
    expect.stringMatching(/^You cannot book an appointment later than .*\b1\b/),
  ]);
});
