/*
 * Checks which function a payment from a conversation ends up in once `namePayments` has prepared
 * the thread. The first payment must reach the shared payment service. The second must reach a
 * function that was put on the thread afterwards.
 */
import { expect, test, vi } from 'vitest';
import type { PatientThreadViewModel } from '../messages/conversation/patient-thread-view-model';
import { namePayments } from '../messages/paying/names-for-scripts';
import { PaymentPurpose } from '../payments';
import { PaymentService } from '../payments/payment-service';
import { fakeServices } from '../shell/fake-services';

test('a clinic’s own way to pay is asked when the patient pays, and still must be owed', async () => {
  const startPayment = vi.fn(async () => {});
  // The mock becomes an own property and hides the method of the class, so no real payment starts.
  const paymentService = Object.assign(new PaymentService(fakeServices({})), { startPayment });
  const part = { preparePaymentMessage() {}, onThread() {} } as never;
  const thread = {
    paymentService: part,
    prepaymentService: part,
    subscriptionService: part,
  } as unknown as PatientThreadViewModel;
  namePayments(thread, fakeServices({ paymentService }));
  const order = { price: 45.5, currency: 'GBP', purpose: PaymentPurpose.DoctorConsultation, shareId: 's1' };
  // Looks up `thread.paymentService` at each call, so both payments go through whatever the thread
  // holds then.
  const pay = () => thread.paymentService.navigateToPaymentScreen({ shareId: 's1' } as never, order, 'stripe');
  await pay();
  expect(startPayment).toHaveBeenCalledExactlyOnceWith('stripe', order, undefined, order);
  const atDesk = vi.fn();
  Object.assign(thread.paymentService, { startPayment: atDesk });
  await pay();
  // The replacement gets three arguments instead of four, and the count of 1 proves that the
  // shared service wasn't called again.
  expect([atDesk.mock.lastCall, startPayment.mock.calls.length]).toEqual([['stripe', order, order], 1]);
});
