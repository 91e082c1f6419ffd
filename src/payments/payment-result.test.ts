/*
 * Runs takePaymentResult once for each result that a link can carry and checks both the boolean it
 * resolves with and the order of its effects. The fake services and the handlers bound to the
 * event emitter all write to one log per case, so a step that is missing or out of order shows up.
 */
import { expect, test } from 'vitest';
import { texts } from '../localization';
import { fakeServices } from '../shell/fake-services';
import { WhiteLabelEventEmitter } from '../shell/hooks/white-label-events';
import { takePaymentResult } from './payment-result';

test.each([
  ['ordavioAppointmentPaymentSuccess', ['read anew', 'appointments'], true],
  ['ordavioAppointmentPaymentCancel', ['cancelled', 'read anew', 'appointments'], true],
  ['doctorConsultationPaymentSuccess', ['doctor consultation'], true],
  ['doctorConsultationPaymentCancel', ['doctor consultation'], true],
  ['voucherPaid', ['payment'], false],
  ['takenByTheEdition', ['payment'], true],
  [undefined, [], false],
])('a payment page answers %s', async (result, expected, isAll) => {
  const log: string[] = [];
  texts.paymentCancel = 'cancelled';
  const services = fakeServices({
    dialogs: {
      async showMessage(message, closed) {
        log.push(String(message));
        closed?.();
      },
    },
    moduleService: {
      getModuleByName: ((name: string) =>
        name === 'calendars'
          ? { setPendingRefresh: () => void log.push('read anew') }
          : { returnFromPayment: async () => void log.push(name) }) as never,
    },
  });
  const bus = WhiteLabelEventEmitter.Get();
  bus.bind('payment.onDoctorConsultationPaymentResult', () => log.push('doctor consultation'));
  bus.bind('payment.onPaymentResult', (data) => {
    log.push('payment');
    // The answer travels back in the event object itself: tellEdition reads `handled` from it
    // after the trigger.
    Object.assign(data, { handled: result === 'takenByTheEdition' });
  });
  const params = (result ? { result } : {}) as Record<string, string>;
  expect(await takePaymentResult(services, { path: '/app-request/payment-result/1', params })).toBe(isAll);
  // Polled, because a cancelled payment resolves without waiting for the dialog and the
  // appointments behind it.
  await expect.poll(() => log).toEqual(expected);
  // The emitter outlives the case, so a handler left bound would run again in later ones.
  bus.events.unbind('payment.onDoctorConsultationPaymentResult');
  bus.events.unbind('payment.onPaymentResult');
});
