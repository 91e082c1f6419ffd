// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest';
import { completeConfiguration } from '../../config';
import type { DoctorRecord } from '../../doctors';
import { texts } from '../../localization';
import { homeTable } from '../../localization/texts/tables';
import { fakeServices } from '../../shell/fake-services';
import { PrepaymentService } from '../prepayment-service';
import { getAllowedProviders } from '../providers/allowed-providers';
import { payConsultationView, paySubscriptionView } from './views';

// `texts` is one shared object, so the English table is copied into it before each test. The last
// test compares phrases of that table.
beforeEach(() => {
  completeConfiguration();
  Object.assign(texts, homeTable('en'));
});

/** Creates the last step before a new conversation. `answer` ends the request
 *  that connects the patient with the doctor. */
function payStep() {
  // Has no value until `connectDoctor` is called, because the promise assigns it. The tests call
  // `answer` directly after `pay()`, so `pay()` has to reach `connectDoctor` without waiting for
  // anything first.
  let answer!: (result: DoctorRecord | Error) => void;
  const connectDoctor = vi.fn(
    () =>
      new Promise<DoctorRecord>((resolve, reject) => {
        // An `Error` rejects the request and a record resolves it. A further call of
        // `connectDoctor` replaces this function, so `answer` ends the latest request.
        answer = (result) => (result instanceof Error ? reject(result) : resolve(result));
      }),
  );
  const startPayment = vi.fn(async () => {});
  const service = new PrepaymentService(
    fakeServices({
      app: { showLoading() {}, hideLoading() {} },
      dialogs: { showMessage: async () => {} },
      doctorService: { connectDoctor },
      owedPayments: { follow: () => () => {} },
      paymentService: {
        // The real rule for providers runs here, with PayPal as the one configured provider, so
        // `selectProvider('paypal')` in the tests picks something that the rule has seen.
        getAllowedProviders: (location) => getAllowedProviders(location, { paymentProviders: ['paypal'] }),
        preparePaymentWindow: () => undefined,
        startPayment,
      },
      profileService: { profile: async () => null },
      user: { customData: {} },
      priceService: { formatPrice: String },
      viewService: { navigateToView: (() => {}) as never },
    }),
  );
  const step = service.createPrepaymentStep();
  const doctor = { displayName: 'Dr. Weber', location: 'de' } as DoctorRecord;
  // Gives the step a price of 45 EUR. Tests that need other terms load the step again or create
  // new steps from `service`.
  step.loadDoctorAndPrepayment(doctor, { price: 45, currency: 'EUR', purpose: 'doctorFullPrepayment' });
  const done = vi.fn();
  step.bind('done', done);
  // The arrow function looks up `answer` when it is called. Returning the variable itself would
  // hand out `undefined`, since no request has been made at this point.
  return { answer: (result: DoctorRecord | Error) => answer(result), connectDoctor, done, service, startPayment, step };
}

test('two presses pay once, and the conversation is with the connected doctor', async () => {
  const { answer, connectDoctor, done, startPayment, step } = payStep();
  step.pay();
  // The second press comes while the first request is still open, which is the moment when a
  // second payment could start.
  step.pay();
  answer({ shareId: 'new' } as DoctorRecord);
  await vi.waitFor(() => expect(done).toHaveBeenCalledOnce());
  // The record loaded at first has no `shareId`, so 'new' can come from the answer alone. This
  // shows that the conversation is opened with the connected record and not with the one that the
  // step was loaded with.
  expect(done.mock.calls[0]![0]).toMatchObject({ result: { otherRecipient: { shareId: 'new' } } });
  expect([connectDoctor, startPayment].map(({ mock }) => mock.calls.length)).toEqual([1, 1]);
});

test('after a failure the patient can try again', async () => {
  const { answer, connectDoctor, done, step } = payStep();
  step.pay();
  answer(new Error('offline'));
  // The rejection is handled asynchronously. The end of `loading` tells that the step is ready for
  // another press.
  await vi.waitFor(() => expect(step.loading).toBe(false));
  step.pay();
  // Two requests show that the second press counted. `done` stays at 0, as the first request
  // failed and the second is never answered.
  expect([connectDoctor, done].map(({ mock }) => mock.calls.length)).toEqual([2, 0]);
});

test('whoever has gone back stays there and pays nothing', async () => {
  const { answer, done, startPayment, step } = payStep();
  step.pay();
  // The patient leaves while the request is open, so its answer arrives at a step that is no
  // longer in use.
  step.onNavigateBack();
  answer({ shareId: 'new' } as DoctorRecord);
  // A timer runs after the promise callbacks that are already queued, so a late payment would have
  // shown up by then. `vi.waitFor` wouldn't do, because both counts are 0 from the start and it
  // would succeed at once.
  await new Promise((resolve) => setTimeout(resolve));
  expect([done, startPayment].map(({ mock }) => mock.calls.length)).toEqual([0, 0]);
});

test('whoever goes back to read what is included still pays as they had chosen, for an answer as soon', () => {
  const { service } = payStep();
  const payment = { price: 45, currency: 'EUR', purpose: 'doctorFullPrepayment' } as const;
  const context = { otherRecipient: { location: 'de' }, requiredDoctorPrepayment: payment };
  // Both steps exist before the patient has chosen anything, so the second can't receive the
  // choices when it is created, but has to find them when it loads.
  const [before, again] = [service.createPrepaymentStep(), service.createPrepaymentStep()];
  before.load(payConsultationView, context);
  before.selectResponseTime('Urgent');
  before.selectProvider('paypal');
  before.email = 'martha@example.com';
  before.onNavigateBack();
  again.load(payConsultationView, context);
  expect([again.responseType, again.selectedProvider]).toEqual(['Urgent', 'paypal']);
  expect(again.getPaymentParams()).toMatchObject({
    email: 'martha@example.com',
    otherOrderData: { responseHours: 16 },
  });
  // The hours in the order depend on the doctor as well as on the choice: the same step gives 16
  // for the first doctor and 48 once it is loaded with a busy one.
  const busy = { location: 'de', doctorPatientSetting: { isBusyDoctor: true } };
  again.load(payConsultationView, { ...context, otherRecipient: busy });
  expect(again.getPaymentParams().otherOrderData).toEqual({ responseHours: 48 });
});

test('… and finds the plan that they had chosen', () => {
  const { service } = payStep();
  const plan = (price: number) => ({ price: { price, currency: 'EUR' }, consultations: 3, months: 3 });
  const context = { otherRecipient: { location: 'de', subscriptionDef: { doctorPlans: [plan(130), plan(350)] } } };
  const [before, again] = [service.createSubscriptionStep(), service.createSubscriptionStep()];
  before.load(paySubscriptionView, context);
  // Index 1 is the plan for 350. A new step starts at index 0, the plan for 130, so the result
  // below can't come from the default.
  before.onPlanSelect(1);
  before.selectProvider('paypal');
  before.onNavigateBack();
  again.load(paySubscriptionView, context);
  // The price is checked along with the index, because a restored index is of no use unless the
  // payment is also set from that plan.
  expect([again.selectedPlan, again.getPaymentParams().price, again.selectedProvider]).toEqual([1, 350, 'paypal']);
});

test('what a voucher had paid before the step back is paid by card once it pays no more', () => {
  const { service } = payStep();
  const payment = { price: 45, currency: 'EUR', purpose: 'doctorFullPrepayment' } as const;
  const context = {
    otherRecipient: { location: 'de' },
    requiredDoctorPrepayment: { ...payment, provider: 'vemoravoucher' as const },
  };
  const [before, again] = [service.createPrepaymentStep(), service.createPrepaymentStep()];
  before.load(payConsultationView, context);
  before.onNavigateBack();
  // The payment is the same but no longer names the voucher as its provider. The step must then
  // fall back to the card, although the voucher was selected when the patient went back.
  again.load(payConsultationView, { ...context, requiredDoctorPrepayment: payment });
  expect([before.selectedProvider, again.selectedProvider]).toEqual(['vemoravoucher', again.cardProvider]);
});

// The provider decides what is given back: a voucher or a subscription credit returns the
// consultation, not money.
test.each([
  ['', 'your payment will be refunded'],
  ['vemoravoucher', 'you can have your consultation back'],
  ['subscription_credit', 'you can have your consultation back'],
] as const)('whoever pays with "%s" reads what they get back: %s', (provider, expected) => {
  const { step } = payStep();
  const payment = { price: 45, currency: 'EUR', purpose: 'doctorFullPrepayment', provider } as const;
  // Loads the step a second time, so that the provider of this case replaces the payment from
  // `payStep`.
  step.loadDoctorAndPrepayment({ location: 'de' } as DoctorRecord, payment);
  step.selectResponseTime('Urgent');
  expect(step.expirationInfo).toContain(expected);
});
