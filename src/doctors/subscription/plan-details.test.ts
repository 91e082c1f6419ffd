/*
 * Tests how a stored plan becomes the texts, states and signs that a patient sees. Most cases
 * change one or two fields of the same base plan and pass it to `planDetails`. The last test goes
 * through the view model, which adds the person's name.
 */
import { beforeEach, expect, test } from 'vitest';
import { installTexts } from '../../localization';
import { homeTable } from '../../localization/texts/tables';
import type { CurrentSubscription } from '../../payments';
import { fakeServices } from '../../shell/fake-services';
import type { DoctorRecord } from '../model/doctor-record';
import { DoctorSubscriptionViewModel } from './doctor-subscription-view-model';
import { planDetails } from './plan-details';

beforeEach(() => installTexts(homeTable('en')));

/**
 * The clock isn't faked here, so both dates are far from the present.
 */
const [PAST, FUTURE] = ['2020-03-05T12:00:00.000Z', '2090-03-05T12:00:00.000Z'];
const services = fakeServices({ priceService: { formatPrice: (price, currency) => `${price} ${currency}` } });
const plan: CurrentSubscription = {
  planConsultations: 5,
  planMonths: 6,
  remainingCount: 2,
  date: PAST,
  expiryDate: FUTURE,
  subscriptionPrice: { price: 130, currency: 'EUR' },
};

// The columns are the changed fields, the remaining text, the states that are true, the signs, and
// `allowAddNew`. A date in the past doesn't allow a new plan while consultations are left, but the
// flag `expired` does.
test.each<[string, Partial<CurrentSubscription>, string, string[], string, boolean]>([
  ['running', {}, '2 of 5', ['active'], '●●○○○', false],
  ['used up', { remainingCount: 0 }, '0', ['depleted'], '○○○○○', true],
  ['past its end', { expiryDate: PAST }, '2 of 5', ['expired'], '××○○○', false],
  ['ended by the service', { expiryDate: PAST, expired: true }, '2 of 5', ['expired'], '××○○○', true],
  ['rejected', { status: 'rejected' }, '2 of 5', ['rejected'], '××○○○', false],
  ['without an end', { expiryDate: undefined }, '2 of 5', ['expired'], '××○○○', false],
])('a plan that is %s', (_case, change, remaining, states, dots, allowAddNew) => {
  const details = planDetails(services, { ...plan, ...change } as CurrentSubscription);
  const { activeState, depletedState, expired, rejected } = details;
  // Filtering these by value leaves the names of the true states, so a list with one name also
  // proves that the other three are false.
  const shown = Object.entries({ active: activeState, depleted: depletedState, expired, rejected });
  // ● is a consultation that can still be used, × one that was left when the plan ended, and ○ any
  // other.
  const signs = details.subscriptionConsultations.map(({ notUsed, notUsedExpired }) => {
    if (notUsed) return '●';
    return notUsedExpired ? '×' : '○';
  });
  expect(details.remainingText).toBe(remaining);
  expect(shown.filter(([, isShown]) => isShown).map(([name]) => name)).toEqual(states);
  expect([signs.join(''), details.allowAddNew]).toEqual([dots, allowAddNew]);
});

test.each([
  [1, '1 month'],
  [6, '6 months'],
])('a plan for %i months', (planMonths, text) => {
  const details = planDetails(services, { ...plan, planMonths });
  expect(details.myPlanMonthsText).toBe(text);
  // The English text puts the date before the price, although `planDetails` passes the price
  // first.
  expect(details.startedOn).toMatch(/^Paid on .*2020.*, 130 EUR$/);
});

test.each([
  ['SJ', 'Sofie'],
  ['', ''],
])('a family reads whose plan it is: initials "%s"', (patientInitials, person) => {
  // The first name is present in both cases, so the initials alone decide whether it is shown.
  const originalShare = { firstName: 'Sofie', currentSubscription: plan };
  const doctor = { patientInitials, originalShare } as DoctorRecord;
  expect(new DoctorSubscriptionViewModel(services, doctor).person).toBe(person);
});
