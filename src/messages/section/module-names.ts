import { RESUME_CALL } from '../../calls';
import { config } from '../../config';
import { type DoctorRecord, takesCases } from '../../doctors';
import { openSection } from '../../shell/navigation/open-section';
import type { Services } from '../../shell/services';
import type { ThreadListItem } from '../list/thread-list-item';
import type { ThreadRecord } from '../model/thread-record';

/** Notification of a new message. */
export interface Notice {
  /** Row for the conversation, with the same fields as in the list of conversations. */
  threadModels: [ThreadListItem];
  thread: ThreadRecord;
}

/** Functions of the messages module. Call them on the module, because a clinic's scripts can replace them there. */
export const moduleNames = (services: Services) => ({
  events: services.messageController,

  /** Shows the number of unread messages on the section's tab and on the application's icon. */
  displayUnreadMessages(count: number): void {
    services.sectionService.setTabStripBadge('messages', count || false);
    services.webNotifications.setBadge(count);
  },

  showNotification(notice: Notice): void {
    services.popupService.show('#message-notification-popup', notice);
  },

  showOtherRecipientInfo(doctor: DoctorRecord): void {
    services.moduleService.getModuleByName('profile')?.showDoctor(doctor);
  },

  /** Returns false if the patient's country allows new cases. Otherwise, opens the section in which the patient can
   *  find a doctor, and returns true. */
  tryNavigateIfNoCase(): boolean {
    if (takesCases(services.verifiedDoctorService.getCurrentCountry())) return false;
    void openSection(services, config.ordavioInApp ? 'calendars' : 'search');
    return true;
  },

  genericFormatPrice: (price: number | string, currency: string) => services.priceService.formatPrice(price, currency),

  /** Continues the sound and picture of a call after the device has stopped them, for example because a clinic's script
   *  has played a film. */
  resumeVideoCall(): void {
    document.dispatchEvent(new Event(RESUME_CALL));
  },

  // Does nothing, because calls continue while the application is in the background.
  pauseVideoCall() {},
});

export type ModuleNames = ReturnType<typeof moduleNames>;
