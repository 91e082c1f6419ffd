/*
 * Registers the referral feature for a conversation: it creates the service, gives the view model
 * the functions for the buttons, and names the components that draw the cards. Button presses
 * arrive wrapped in an object whose data is the card, while the menu functions receive the card
 * itself. The first card entry depends on the referral field that the service's onCard sets, so a
 * message without that field doesn't match it.
 */
import type { Services } from '../../shell/services';
import type { PatientThreadViewModel } from '../conversation/patient-thread-view-model';
import type { CardPress } from '../model/card-press';
import type { PreparedMessage } from '../model/prepared-message';
import type { ThreadExtension } from '../model/thread-part';
import { PatientReferralService } from './patient-referral-service';
import ReferralCard from './ReferralCard.vue';
import ReferredDoctorCard from './ReferredDoctorCard.vue';

/** Functions for the buttons of a referral's card. The application's card and a clinic's templates call them. */
interface Members {
  onOpenBookingSite(): void;
  onAcceptReferral(press: CardPress): void;
  onRejectReferral(press: CardPress): void;
  onViewReferredPerson(press: CardPress): void;
  openRejectReferralMenu(card: PreparedMessage): void;
  closeRejectReferralMenu(card: PreparedMessage): void;
}

declare module '../conversation/patient-thread-view-model' {
  interface ThreadParts extends Members {}
}

/**
 * Does nothing if the other participant is missing or has no booking site; no event is tracked
 * then either.
 */
function openBookingSite(thread: PatientThreadViewModel, { moduleService, reports }: Services): void {
  const { bookingSite } = thread.otherParticipant ?? {};
  if (!bookingSite) return;
  moduleService.getModuleByName('calendars')?.openBookingUrl(bookingSite);
  reports.trackEvent('DoctorEvent', 'MakeAppointment', thread.otherName);
}

export const patientReferralService: ThreadExtension = {
  create(thread, services) {
    const service = new PatientReferralService(thread, services);
    const members: Members = {
      onOpenBookingSite: () => openBookingSite(thread, services),
      // The promise is dropped because the service handles a failed sending itself and shows the
      // error in a dialog.
      onAcceptReferral: ({ data }) => void service.acceptReferral(data),
      onRejectReferral: ({ data }) => void service.rejectReferral(data),
      onViewReferredPerson: ({ data }) => void service.viewReferredPerson(data),
      openRejectReferralMenu: (card) => service.openRejectReferralMenu(card),
      closeRejectReferralMenu: (card) => service.closeRejectReferralMenu(card),
    };
    // Adds the members to the service object itself, so the returned part still has its own
    // methods, such as onCard and beforeNew.
    return Object.assign(service, { members });
  },
  cards: [
    { fits: ({ referral }) => Boolean(referral), component: ReferralCard },
    { templates: ['referred-doctor-card'], component: ReferredDoctorCard },
  ],
};
