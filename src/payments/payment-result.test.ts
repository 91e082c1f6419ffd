import { expect, test } from 'vitest';
import { texts } from '../localization';
import { fakeServices } from '../shell/fake-services';
import { WhiteLabelEventEmitter } from '../shell/hooks/white-label-events';
import { takePaymentResult } from './payment-result';

test.each([
  ['ordavioAppointmentPaymentSuccess', ['appointments']],
  ['ordavioAppointmentPaymentCancel', ['cancelled', 'appointments']],
  ['doctorConsultationPaymentSuccess', ['doctor consultation']],
  ['doctorConsultationPaymentCancel', ['doctor consultation']],
  ['voucherPaid', ['payment']],
  [undefined, []],
])('a payment page answers %s', async (result, expected) => {
  const log: string[] = [];
  texts.paymentCancel = 'cancelled';
  const services = fakeServices({
    dialogs: {
      async showMessage(message, closed) {
        log.push(String(message));
        closed?.();
      },
    },
    moduleService: { defaultViewReady: Promise.resolve() },
    navigation: { goBackToFirstAndWait: async () => {} },
    sectionService: { switchToSection: (section) => void log.push(section) },
  });
  const bus = WhiteLabelEventEmitter.Get();
  bus.bind('payment.onDoctorConsultationPaymentResult', () => log.push('doctor consultation'));
  bus.bind('payment.onPaymentResult', () => log.push('payment'));
  const params = (result ? { result } : {}) as Record<string, string>;
  await takePaymentResult(services, { path: '/app-request/payment-result/1', params });
  await expect.poll(() => log).toEqual(expected);
  bus.events.unbind('payment.onDoctorConsultationPaymentResult');
  bus.events.unbind('payment.onPaymentResult');
});
