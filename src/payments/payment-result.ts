import { texts } from '../localization';
import type { AppLink } from '../platform/native-shell';
import { WhiteLabelEventEmitter } from '../shell/hooks/white-label-events';
import { openSection } from '../shell/navigation/open-section';
import type { Services } from '../shell/services';

/** A payment page in the phone's browser sends the user back with its result in the link. */
export function takePaymentResult(services: Services, link?: AppLink): void | Promise<void> {
  const showAppointments = () => openSection(services, 'appointments');
  const tellEdition = (name: string) => WhiteLabelEventEmitter.Get().trigger(name, { eventData: link, handled: false });
  switch (link?.params?.result) {
    case undefined:
      return;
    case 'ordavioAppointmentPaymentSuccess':
      return showAppointments();
    case 'ordavioAppointmentPaymentCancel':
      void services.dialogs.showMessage(texts.paymentCancel, showAppointments);
      return;
    case 'doctorConsultationPaymentSuccess':
    case 'doctorConsultationPaymentCancel':
      return tellEdition('payment.onDoctorConsultationPaymentResult');
    default:
      return tellEdition('payment.onPaymentResult');
  }
}
