/*
 * Checks the global object that clinics' scripts use: payments, customization and events.
 * `clientApi()` returns the same object throughout the page, so both tests share its state.
 */
import { expect, test, vi } from 'vitest';
import { WhiteLabelEventEmitter } from '../../shell/hooks/white-label-events';
import { clientApi } from './vemora-patient-app';

test('scripts of editions start payments in their own words, also before the application is there', () => {
  const { Payments } = clientApi().Lib;
  const options = { paymentProvider: 'paypal', price: 20, currency: 'EUR', shareId: 's1', patientEmail: 'a@b.example' };
  Payments.startNewPayment(options as Parameters<typeof Payments.startNewPayment>[0]);
  const start = vi.fn();
  Payments.connect(start);
  expect(start).toHaveBeenCalledExactlyOnceWith(
    'paypal',
    expect.objectContaining({
      price: 20,
      currency: 'EUR',
      paymentPurpose: 'doctorConsultationPayment',
      shareId: 's1',
      email: 'a@b.example',
    }),
  );
});

test('the last customization counts, and named events travel on the page’s bus with the raiser’s own record', () => {
  const api = clientApi();
  expect(clientApi()).toBe(api);
  const [first, second] = [vi.fn(), vi.fn()];
  // Nothing is registered yet, so this call must pass without effect.
  api.callUICustomization();
  api.registerUICustomization(first);
  api.registerUICustomization(second);
  api.callUICustomization();
  expect([first.mock.calls.length, second.mock.calls.length]).toEqual([0, 1]);

  api.Events.Profile.afterValidateNames.bind((names) => Object.assign(names, { isValid: true }));
  const names = { isValid: false };
  // Raised directly on the emitter, as the application could do it. The listener changes the very
  // object passed here, which is how a script's verdict gets back to the raiser.
  WhiteLabelEventEmitter.Get().trigger('profile.afterValidateNames', names);
  expect(names.isValid).toBe(true);
});
