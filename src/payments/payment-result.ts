import { texts } from '../localization';
import type { AppLink } from '../platform/native-shell';
import { WhiteLabelEventEmitter } from '../shell/hooks/white-label-events';
import type { Services } from '../shell/services';

/** A payment page in the phone's browser sends the user back with its result in the link. Answers whether that is all the
 *  user came for. */
export async function takePaymentResult(services: Services, link?: AppLink): Promise<boolean> {
  const showAppointments = async () => {
    services.moduleService.getModuleByName('calendars')?.setPendingRefresh();
    await services.moduleService.getModuleByName('appointments')?.returnFromPayment();
  };
  const tellEdition = (name: string): boolean => {
    const result = { eventData: link, handled: false };
    WhiteLabelEventEmitter.Get().trigger(name, result);
    return result.handled;
  };
  switch (link?.params?.result) {
    case undefined:
      return false;
    case 'ordavioAppointmentPaymentSuccess':
      await showAppointments();
      return true;
    case 'ordavioAppointmentPaymentCancel':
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
