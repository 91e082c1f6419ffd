import { RESUME_CALL } from '../../calls';
import { config } from '../../config';
import { type DoctorRecord, takesCases } from '../../doctors';
import { openSection } from '../../shell/navigation/open-section';
import type { Services } from '../../shell/services';
import type { ThreadListItem } from '../list/thread-list-item';
import type { ThreadRecord } from '../model/thread-record';

/** of a message that has come */
export interface Notice {
  /** the conversation as the list shows it */
  threadModels: [ThreadListItem];
  thread: ThreadRecord;
}

/** Members of the section's module that come with its services. Scripts of editions put their own in place of them, so the
 *  application calls them there too. */
export const moduleNames = (services: Services) => ({
  events: services.messageController,

  /** On the section's tab and on the application's icon. */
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

  /** Where nobody takes cases the patient is led to the doctors of the country. */
  tryNavigateIfNoCase(): boolean {
    if (takesCases(services.verifiedDoctorService.getCurrentCountry())) return false;
    void openSection(services, config.ordavioInApp ? 'calendars' : 'search');
    return true;
  },

  genericFormatPrice: (price: number | string, currency: string) => services.priceService.formatPrice(price, currency),

  /** Plays what the device has stopped, such as for a film of the edition's. */
  resumeVideoCall(): void {
    document.dispatchEvent(new Event(RESUME_CALL));
  },

  // Calls go on while the application is away.
  pauseVideoCall() {},
});

export type ModuleNames = ReturnType<typeof moduleNames>;
