// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest';
import { completeConfiguration, config } from '../../config';
import type { DoctorRecord } from '../../doctors';
import { texts } from '../../localization';
import { homeTable } from '../../localization/texts/tables';
import { fakeServices } from '../../shell/fake-services';
import type { PaymentDescription } from '../model/payment-order';
import { getAllowedProviders } from '../providers/allowed-providers';
import { currencyFormat } from '../rules/currency-format';
import { priceParts } from '../rules/price-parts';
import { ConsultationPrepaymentViewModel, type PrepaymentDescription } from './consultation-prepayment-view-model';
import { PayConsultationViewModel, type PaymentChoice } from './pay-consultation-view-model';
import { SubscriptionPlanViewModel } from './subscription-plan-view-model';

/**
 * The location decides which providers are allowed, and `shareId` has to reappear in the orders.
 */
const doctor = { displayName: 'Dr. Weber', location: 'bg', shareId: 's1', doctorPatientSetting: {} } as DoctorRecord;

/**
 * The custom data goes to two places: the view model reads `isDemoUser` from the user, while the
 * allowed providers are worked out from the same object. Prices are written without rounding, so
 * 55.5 stays "55.5 BGN".
 */
const servicesOf = (customData: object = {}) =>
  fakeServices({
    owedPayments: { follow: () => () => {} },
    paymentService: { getAllowedProviders: (location) => getAllowedProviders(location, customData) },
    priceService: { formatPrice: (value, currency) => `${value} ${currency}` },
    profileService: { profile: async () => ({ firstName: 'Maria', lastName: 'Jensen', personalEmail: 'm@a.example' }) },
    user: { customData },
  });

beforeEach(() => {
  completeConfiguration();
  // Fills the shared object in place, because the tested modules hold a reference to it. The
  // language is set back too, since the last test changes it.
  Object.assign(texts, homeTable('en'), { _language: 'en' });
});

/** Presses "Pay" twice, and returns the data of each `pay` event that the view model triggers. */
async function pay(viewModel: PayConsultationViewModel, press?: { isMada?: boolean }): Promise<PaymentChoice[]> {
  const raised: PaymentChoice[] = [];
  viewModel.bind('pay', (choice) => {
    // The view model leaves this to its listener. Without it, the second press would raise a
    // second event.
    viewModel.loading = true;
    raised.push(choice);
  });
  // The profile is read asynchronously. A press before this would order with an empty address and,
  // for "1merchant", without the patient's name.
  await vi.waitFor(() => expect(viewModel.email).toBe('m@a.example'));
  viewModel.pay(press);
  viewModel.pay(press);
  // The array stays connected to the listener, so events raised after the return still appear in
  // it.
  return raised;
}

const payment: PaymentDescription = { price: 45.5, currency: 'BGN', purpose: 'doctorConsultationPayment' };

test('what is shown is what is ordered, once', async () => {
  const viewModel = new PayConsultationViewModel(servicesOf());
  // The full price of 55.5 less the deposit of 10 leaves the 45.5 that is ordered. The deposit
  // itself appears in the order only as `depositUsed`, next to the caller's own data.
  viewModel.initView(doctor, {
    ...payment,
    availableDeposit: { price: 10, currency: 'BGN' },
    requestPrice: 55.5,
    paymentOtherOrderData: { payForApt: 'a1' },
  });
  expect(viewModel.payment).toMatchObject({ basePrice: 45, reminder: '.50', signAfterNumber: false });
  expect(viewModel.deposit).toEqual({ priceFormatted: '55.5 BGN', depositFormatted: '- 10 BGN' });
  const order = {
    price: 45.5,
    currency: 'BGN',
    paymentPurpose: 'doctorConsultationPayment',
    shareId: 's1',
    email: 'm@a.example',
    otherOrderData: { depositUsed: true, payForApt: 'a1' },
  };
  expect(await pay(viewModel)).toEqual([{ provider: 'borica', params: order }]);
});

// Each row gives the custom data, the press, the expected provider and a part of the order.
// `isMadaPayment` is set for "hyperpay" alone, and is false rather than missing after an ordinary
// press. The last row pays at once because no card script is loaded.
test.each([
  [{ isDemoUser: true }, undefined, 'demopay', { otherOrderData: null }],
  [{ cardPaymentProviders: ['hyperpay'] }, { isMada: true }, 'hyperpay', { isMadaPayment: true }],
  [{ cardPaymentProviders: ['hyperpay'] }, undefined, 'hyperpay', { isMadaPayment: false }],
  [{ cardPaymentProviders: ['1merchant'] }, undefined, '1merchant', { firstName: 'Maria', lastName: 'Jensen' }],
])('%j pays by %s %s', async (customData, press, provider, params) => {
  const viewModel = new PayConsultationViewModel(servicesOf(customData));
  viewModel.initView(doctor, payment);
  expect(await pay(viewModel, press)).toEqual([{ provider, params: expect.objectContaining(params) }]);
});

test('where a script reads the card, the press itself orders nothing', async () => {
  let take: ((response: { token: string }) => void) | undefined;
  // Must precede the view model, whose constructor hands its callback to the script.
  vi.stubGlobal('cardTokenizer', { configure: ({ callback }: { callback: typeof take }) => (take = callback) });
  const viewModel = new PayConsultationViewModel(servicesOf({ cardPaymentProviders: ['1merchant'] }));
  viewModel.initView(doctor, payment);
  const raised = await pay(viewModel);
  // Plays the script that has read a card. Only this call, which brings a token, gets past the
  // check that ignored both presses.
  take!({ token: 't1' });
  // Removed before the check, so that a failing check doesn't leave the script behind for later
  // tests.
  vi.unstubAllGlobals();
  expect(raised).toEqual([{ provider: '1merchant', params: expect.objectContaining({ paymentToken: 't1' }) }]);
});

// Each row gives changes to the prepayment, the doctor's settings, the expected state and the
// extra order data. A deposit has no response time and so no hours, a voucher hides the other
// methods but keeps the 48 hours, and a busy doctor loses only the urgent choice.
test.each<[Partial<PrepaymentDescription>, object, object, object | null]>([
  [{}, {}, { hasResponseTime: true, responseType: 'Standard', paymentName: 'Consultation' }, { responseHours: 48 }],
  [{ isForDeposit: true }, {}, { hasResponseTime: false, paymentName: 'Consultation deposit' }, null],
  [{ provider: 'vemoravoucher' }, {}, { providersHidden: true, voucherEnabled: true }, { responseHours: 48 }],
  [{}, { isBusyDoctor: true }, { urgentDisabled: true }, { responseHours: 48 }],
])('a prepayment with %j and %j', async (fields, doctorPatientSetting, shown, otherOrderData) => {
  const viewModel = new ConsultationPrepaymentViewModel(servicesOf());
  viewModel.loadDoctorAndPrepayment({ ...doctor, doctorPatientSetting }, { ...payment, ...fields });
  expect(viewModel).toMatchObject(shown);
  expect((await pay(viewModel))[0]!.params.otherOrderData).toEqual(otherOrderData);
});

test('where a doctor doesn’t offer the usual response time, the first one that is offered is chosen', async () => {
  const { featuresConfig } = config;
  // Replaced by a copy and restored right after loading, the only moment at which the default is
  // read. The busy doctor has no "Urgent", so the first remaining choice, "Standard" with 48
  // hours, is taken.
  config.featuresConfig = { ...featuresConfig, defaultResponseTime: 'Urgent' };
  const viewModel = new ConsultationPrepaymentViewModel(servicesOf());
  viewModel.loadDoctorAndPrepayment({ ...doctor, doctorPatientSetting: { isBusyDoctor: true } }, payment);
  config.featuresConfig = featuresConfig;
  expect(viewModel.responseType).toBe('Standard');
  expect((await pay(viewModel))[0]!.params.otherOrderData).toEqual({ responseHours: 48 });
});

test('ePay gives nothing back by itself, so it pays only answers without a time', async () => {
  const viewModel = new ConsultationPrepaymentViewModel(servicesOf({ paymentProviders: ['epay'] }));
  viewModel.loadDoctorAndPrepayment(doctor, payment);
  viewModel.selectProvider('epay');
  // The default response time has a limit, so both presses are ignored and `loading` stays false.
  expect(await pay(viewModel)).toEqual([]);
  viewModel.selectResponseTime('Unlimited');
  // The listener bound by the helper is still in place, so `loading` becoming true proves that
  // this press got through.
  viewModel.pay();
  expect(viewModel.getPaymentParams().otherOrderData).toBeNull();
  expect(viewModel.loading).toBe(true);
});

test('the first plan is chosen, and a doctor who decides gets a request', async () => {
  const plan = (price: number, months: number) => ({
    price: { price, currency: 'EUR' },
    months,
    consultations: 5,
    consultationDiscount: 10,
    planDiscountText: 'Save 10%',
  });
  const viewModel = new SubscriptionPlanViewModel(servicesOf());
  // Set before loading, so that the plan chosen there already gets the purpose of a request.
  viewModel.isSubscriptionRequest = true;
  viewModel.loadDoctorAndPrepayment({ ...doctor, subscriptionDef: { doctorPlans: [plan(90, 1), plan(170, 6)] } });
  expect(viewModel.plans.map(({ monthsCountText }) => monthsCountText)).toEqual(['1 month', '6 months']);
  expect(viewModel.payment).toMatchObject({ price: 90, purpose: 'doctorSubscriptionRequest' });
  // Takes the position in the list, so 1 is the plan for six months at 170.
  viewModel.onPlanSelect(1);
  const [{ params }] = (await pay(viewModel)) as [PaymentChoice];
  expect(params).toMatchObject({
    price: 170,
    name: 'Subscription',
    otherOrderData: { paidSubscriptionPlan: { months: 6 } },
  });
});

// The expected texts are in the order of `languages` below. The rows cover a sign that differs
// only in Bulgarian, rounding up to a whole number (9.996 becomes 10.00), and a currency without
// decimals.
test.each<[number, string, string]>([
  [45.5, 'BGN', 'BGN 45.50 | 45,50 BGN | 45,50 лв. | 45,50 BGN | 45,50 BGN'],
  [12, 'EUR', '€12.00 | 12,00 € | 12,00 € | 12,00 € | 12,00 €'],
  [9.996, 'USD', '$10.00 | 10,00 $ | 10,00 $ | 10,00 $ | 10,00 $'],
  [99.9, 'PLN', 'zł 99.90 | 99,90 zł | 99,90 zł | 99,90 zł | 99,90 zł'],
  [500, 'JPY', '¥500 | 500 ¥ | 500 ¥ | 500 ¥ | 500 ¥'],
])('%d %s reads the same on its tag and in a sentence, in all languages', (price, currency, expected) => {
  // Turns non-breaking spaces into ordinary ones, so that the expected texts can be typed and
  // read.
  const plain = (text: string[]) => text.join(' | ').replace(/\u00a0/g, ' ');
  const languages = ['en', 'de', 'bg', 'es', 'pl'];
  const tags = languages.map((language) => {
    texts._language = language;
    const { basePrice, currencySign, reminder, signAfterNumber } = priceParts({ price, currency });
    const number = `${basePrice}${reminder}`;
    // No space is added before the number, so a sign such as "BGN" or "zł" has to bring its own.
    // The decimal separator likewise belongs to `reminder`.
    return signAfterNumber ? `${number} ${currencySign}` : currencySign + number;
  });
  expect(plain(tags)).toBe(expected);
  // The global language is still Polish from the loop above, so this also shows that `formatPrice`
  // goes by its argument.
  expect(plain(languages.map((language) => currencyFormat.formatPrice(price, currency, language)))).toBe(expected);
});
