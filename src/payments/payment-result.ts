/*
 * Sorts a returning link by its `result` parameter. Appointment results refresh the calendars and
 * then open the appointments, after a message if the payment was cancelled; other results go out
 * as events.
 */
import { texts } from '../localization';
import type { AppLink } from '../platform/native-shell';
import { WhiteLabelEventEmitter } from '../shell/hooks/white-label-events';
import type { Services } from '../shell/services';

/** Handles the link with which a payment page in the phone's browser returns to the application. Resolves with
 *  true if the link needs no other handling. */
export async function takePaymentResult(services: Services, link?: AppLink): Promise<boolean> {
  const showAppointments = async () => {
    services.moduleService.getModuleByName('calendars')?.setPendingRefresh();
    await services.moduleService.getModuleByName('appointments')?.returnFromPayment();
  };
  const tellEdition = (name: string): boolean => {
    // Handlers claim the result by setting `handled` on this object. It is read right after the
    // trigger, so a handler that sets it later is too late.
    const result = { eventData: link, handled: false };
    WhiteLabelEventEmitter.Get().trigger(name, result);
    return result.handled;
  };
  switch (link?.params?.result) {
    // Also reached without a link or without parameters.
    case undefined:
      return false;
    case 'ordavioAppointmentPaymentSuccess':
      await showAppointments();
      return true;
    case 'ordavioAppointmentPaymentCancel':
      // Not awaited: the link counts as handled while the message is still open.
      void services.dialogs.showMessage(texts.paymentCancel, showAppointments);
      return true;
    case 'doctorConsultationPaymentSuccess':
    case 'doctorConsultationPaymentCancel':
      tellEdition('payment.onDoctorConsultationPaymentResult');
      return true;
    default:
      return tellEdition('payment.onPaymentResult');
  }
}
