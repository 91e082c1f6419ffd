/*
 * Tests what a doctor's record says about prepayment and subscription after both definitions have
 * worked on it. `define` builds a record from a case, passes it through `PrepaymentDefinition` and
 * then `SubscriptionDefinition`, and returns it, so that the tables can compare its fields. Dates
 * are reckoned from the current time, and a paid consultation lasts two days unless a case says
 * otherwise. The last test asks the time checker itself for its end times.
 */
import { beforeEach, describe, expect, test, vi } from 'vitest';
import type { AssociatedDoctor, DoctorRecord, Share } from '../doctors';
import { texts } from '../localization';
import { fakeServices } from '../shell/fake-services';
import type { CustomData } from '../shell/user/user-data';
import { ConsultationTimeChecker } from './consultation-time-checker';
import type { CurrentSubscription, SubscriptionPlan } from './model/doctor-terms';
import type { SharePayment } from './model/share-payments';
import { PrepaymentDefinition } from './prepayment-definition';
import { getPrepaymentInfo } from './rules/prepayment-info';
import { SubscriptionDefinition } from './subscription-definition';

const DAY = 86_400_000;
/**
 * A negative number gives a time in the future: `daysAgo(-30)` is 30 days ahead.
 */
const daysAgo = (days: number) => new Date(Date.now() - days * DAY).toISOString();

/**
 * Each part replaces defaults at another level: `record` on the doctor's record, `share` in
 * `originalShare`, `doctor` in its `associatedDoctor`, and `customData` in the settings of the
 * user.
 */
interface Case {
  record?: Partial<DoctorRecord>;
  share?: Partial<Share>;
  doctor?: Partial<AssociatedDoctor>;
  customData?: Partial<CustomData>;
}

/** Returns the record of a doctor with a price and a running conversation. The fields of the test case replace the
 *  default values. */
function define({ record, share, doctor, customData }: Case): DoctorRecord {
  const trackError = vi.fn();
  const services = fakeServices({
    reports: { trackError },
    user: { customData: { consultationEndTime: 2 * DAY, ...customData } },
  });
  // Set afterwards because the checker is built from the same services. It must be there before
  // the definitions below are used.
  services.consultationTimeChecker = new ConsultationTimeChecker(services);
  // The last message is a day old, which makes the conversation a running one. `record` is spread
  // last, so a case can also remove a default by giving `undefined`, as the case without a price
  // does.
  const made = {
    shareId: 's1',
    doctorConsultationPrice: { price: 100, sign: 'EUR' },
    originalShare: { _id: 's1', ...share, associatedDoctor: { lastMessageDate: daysAgo(1), ...doctor } },
    ...record,
  } as DoctorRecord;
  // Both definitions write their results into `made`, so the tests read everything from this one
  // object.
  new PrepaymentDefinition(services).setPrepaymentDef(made);
  new SubscriptionDefinition(services).setSubscriptionDef(made);
  return made;
}

/**
 * A payment settled the given number of days ago. Status 2 means paid; the cases below use 1 for a
 * payment on its way and 3 for a declined one.
 */
const paid = (days: number, more?: Partial<SharePayment>): SharePayment => ({
  id: 'p',
  status: 2,
  settleDate: daysAgo(days),
  ...more,
});
const full = { doctorPrepaymentType: 'fullPrepayment' } as const;
const deposit = { doctorPrepaymentType: 'depositPrepayment' } as const;
/**
 * Removes the default date of the last message, so the conversation hasn't begun.
 */
const first = { lastMessageDate: undefined };
const service = { _id: '1', name: 'Check-up', price: 10, currency: 'EUR' };

describe('the patient must pay before the next message', () => {
  // With the default of two days, a payment made one day ago still covers the patient, and one
  // made three days ago doesn't. If the doctor's consultations last five days, the latter has two
  // days left. A declined payment is passed over, so the paid one before it still decides.
  test.each<[string, Case, boolean | undefined]>([
    ['to a doctor without prepayment', {}, false],
    ['first to a doctor who asks for a deposit', { doctor: { ...deposit, ...first } }, true],
    ['later to a doctor who asks for a deposit', { doctor: deposit }, false],
    ['first to a doctor paid in full', { doctor: { ...full, ...first } }, true],
    ['in a detached conversation', { doctor: deposit, share: { isDetached: true } }, true],
    ['when nothing was paid yet', { doctor: full }, true],
    ['while the payment is on its way', { doctor: full, share: { payments: [paid(9, { status: 1 })] } }, false],
    ['while the paid consultation lasts', { doctor: full, share: { payments: [paid(1)] } }, false],
    ['when the paid consultation is over', { doctor: full, share: { payments: [paid(3)] } }, true],
    [
      'after taking the payment back',
      { doctor: full, share: { payments: [paid(1, { patientCancelled: true })] } },
      true,
    ],
    ['after a declined payment', { doctor: full, share: { payments: [paid(1), paid(0, { status: 3 })] } }, false],
    [
      'to a doctor whose consultations last longer',
      {
        doctor: { ...full, doctorPrepaymentSetting: { consultationDuration: 5 * DAY } },
        share: { payments: [paid(3)] },
      },
      false,
    ],
    [
      'to a doctor whose consultations never end',
      { doctor: { ...full, doctorPrepaymentSetting: { noConsultationEnd: true } }, share: { payments: [paid(99)] } },
      false,
    ],
    ['where every service is paid', { doctor: deposit, customData: { paidServices: [service] } }, true],
    [
      'to a doctor without a price',
      { doctor: { ...full, ...first }, record: { doctorConsultationPrice: undefined } },
      undefined,
    ],
    ['to a doctor who has refused', { doctor: full, record: { isRejected: true } }, undefined],
    ['in a case for the service', { doctor: full, share: { isVemoraRequest: true } }, undefined],
    ['in a custom request without payments', { doctor: full, share: { isCustomRequest: true } }, undefined],
    ['in a paid custom request', { doctor: full, share: { isCustomRequest: true, payments: [paid(3)] } }, true],
  ])('%s', (_case, given, isPending) => {
    // `toBe` keeps `undefined` apart from `false`: some cases expect no statement at all about
    // prepayment, others expect that nothing is due.
    expect(define(given).isPendingPrepayment).toBe(isPending);
  });
});

// The days for questions are whole days, so 2.5 becomes 2. A payment that was taken back leaves
// the number at 2, from the default duration, and just hides the text. A deposit price of 0 counts
// as no price, though the doctor still asks for a deposit.
test.each<[string, Case, object]>([
  [
    '2.5 days allow 2 for questions',
    { doctor: { ...full, doctorPrepaymentSetting: { consultationDuration: 2.5 * DAY } } },
    { followupDays: 2, shouldShowXdayPeriodText: true },
  ],
  [
    'without prepayment there are none',
    { doctor: { doctorPrepaymentSetting: { consultationDuration: 5 * DAY } } },
    { followupDays: 0, shouldShowXdayPeriodText: false },
  ],
  [
    'a payment taken back hides them',
    { doctor: full, share: { payments: [paid(1, { patientCancelled: true })] } },
    { followupDays: 2, shouldShowXdayPeriodText: false },
  ],
  [
    'a deposit of nothing is none',
    { doctor: { ...deposit, doctorDepositPrice: { price: 0, sign: 'EUR' } } },
    { requestDepositPrepayment: true, depositPrice: undefined },
  ],
])('prepayment: %s', (_case, given, expected) => {
  expect(define(given).prepaymentDef).toMatchObject(expected);
});

// `checkConsultationEnded` returns true in all three states, because it also does so when no valid
// payment exists. `isNextConsultation` has to be narrower and needs a consultation that was really
// paid.
test.each<[string, SharePayment[], boolean]>([
  ['nothing was ever paid, as after a referral', [], false],
  ['the only payment was declined', [paid(3, { status: 3 })], false],
  ['the paid consultation is over', [paid(3)], true],
])('the doctor has written and %s: a consultation has finished: %s', (_state, payments, isNextConsultation) => {
  expect(getPrepaymentInfo(define({ doctor: full, share: { payments } }))).toMatchObject({ isNextConsultation });
});

/**
 * `consultationPrice` is the price of a single consultation within the plan. Without a number the
 * whole price object is missing, not just its amount.
 */
const plan = (consultationPrice?: number): SubscriptionPlan => ({
  price: { price: 400, currency: 'EUR' },
  consultations: 5,
  months: 6,
  consultationPrice: consultationPrice === undefined ? undefined : { price: consultationPrice },
});
const plans = (...prices: (number | undefined)[]) => ({
  doctorSubscriptionSetting: { subscriptionPlans: prices.map(plan) },
});

beforeEach(() => {
  texts.planDiscountLabel = 'Save {0}%';
});

// Discounts are percentages of the doctor's usual price, which is 100 here: 85 gives 15 and 90
// gives 10, while 120 gives -20. The plans are expected from the greatest discount to the
// smallest, whatever order the doctor listed them in.
test.each<[string, (number | undefined)[], Partial<DoctorRecord>, (number | '')[], string[]]>([
  ['the greatest discount comes first', [90, 98, 85], {}, [15, 10, 2], ['Save 15%', 'Save 10%', '']],
  ['a dearer plan comes last', [120, 100, undefined], {}, ['', '', -20], ['', '', '']],
  ['nothing to compare with', [85], { doctorConsultationPrice: undefined }, [''], ['']],
])('plans: %s', (_case, prices, record, discounts, words) => {
  const { doctorPlans, maxDiscountText } = define({ doctor: plans(...prices), record }).subscriptionDef!;
  expect(doctorPlans?.map(({ consultationDiscount }) => consultationDiscount)).toEqual(discounts);
  expect(doctorPlans?.map(({ planDiscountText }) => planDiscountText)).toEqual(words);
  // The greatest discount stands first, so its text is also the one announced for all plans.
  expect(maxDiscountText).toBe(words[0]);
});

/**
 * By default three consultations are left and the end is 30 days away. Each case spoils one of
 * these conditions.
 */
const subscription = (change?: Partial<CurrentSubscription>) =>
  ({ remainingCount: 3, expiryDate: daysAgo(-30), ...change }) as CurrentSubscription;

test.each<[string, CurrentSubscription | undefined, boolean]>([
  ['with consultations left', subscription(), true],
  ['used up', subscription({ remainingCount: 0 }), false],
  ['that the doctor refused', subscription({ status: 'rejected' }), false],
  ['that has ended', subscription({ expiryDate: daysAgo(1) }), false],
  ['never made', undefined, false],
])('a subscription %s', (_case, currentSubscription, isActive) => {
  const doctor = define({ doctor: plans(85), share: { currentSubscription } });
  // `isSubscribed` tells that a subscription exists, even if it is used up, refused or over. The
  // other three follow whether it can be used now, so a patient with an ended one may subscribe
  // again.
  expect(doctor.subscriptionDef).toMatchObject({
    hasActiveSubscription: isActive,
    inactiveSubscr: !isActive,
    isSubscribed: Boolean(currentSubscription),
    allowSubscribe: !isActive,
  });
  expect(doctor.doctorPaymentProvider).toBe(isActive ? 'subscription_credit' : undefined);
});

// A first message to a doctor who asks for a deposit would need a payment, as the first table
// shows. The subscription removes that need.
test('an active subscription lifts a deposit, and leaves the payment to an accepted voucher', () => {
  const doctor = define({
    doctor: { ...deposit, ...first },
    share: { currentSubscription: subscription({ planConsultationSetting: {} }) },
    record: { doctorPaymentProvider: 'vemoravoucher' },
  });
  // The voucher was already set as the provider and must not be replaced by 'subscription_credit'.
  expect(doctor).toMatchObject({ doctorPaymentProvider: 'vemoravoucher', isPendingPrepayment: false });
  expect(doctor.patientSubscrAccepted).toBeUndefined();
});

test.each<[string, Partial<DoctorRecord>]>([
  ['who hasn’t answered yet', { isWaiting: true }],
  ['who has refused', { isRejected: true }],
  ['who must agree first', { connectApproval: true, shareId: undefined }],
])('no plans from a doctor %s', (_case, record) => {
  // The doctor does have a plan in each case, so the empty definition is due to the state of the
  // record.
  expect(define({ doctor: plans(85), record }).subscriptionDef).toEqual({});
});

test('a null in place of payments or of a plan’s rules counts as missing', () => {
  const user = { customData: { consultationEndTime: DAY } };
  // A checker of its own, with a limit of one day. `define` uses another one with two days, which
  // doesn't affect the times returned by this one.
  const checker = new ConsultationTimeChecker(fakeServices({ reports: { trackError() {} }, user }));
  const currentSubscription = subscription({ planConsultationSetting: null });
  // Times that can't be known are NaN, such as the missing `paymentEndDate`, and are filtered out
  // before the comparison.
  const endsWith = (payments: SharePayment[] | null) =>
    checker.getEnds(define({ share: { currentSubscription, payments } })).filter(Number.isFinite);
  const end = Date.parse(currentSubscription.expiryDate);
  expect(endsWith(null)).toEqual([end]);
  const payment = paid(1);
  const paidUntil = Date.parse(payment.settleDate!) + DAY;
  // The settled payment appears twice because an end is worked out for the doctor's rules and for
  // those of the subscription. Neither gives a duration here, so both fall back to one day after
  // the settlement.
  expect(endsWith([payment])).toEqual([end, paidUntil, paidUntil]);
});
