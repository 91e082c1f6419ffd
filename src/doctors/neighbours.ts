import type { NewMessageSteps } from '../messages';
import type { Services } from '../shell/services';
import type { DoctorRecord } from './model/doctor-record';

/** What the screens of doctors ask of the conversations. A member that is missing isn't built yet: whatever needs it isn't
 *  offered. */
interface Conversations {
  factory: NewMessageSteps;
  openConversation?(doctor: DoctorRecord, options: { additionalData?: object }): void;
  subscribeDoctor?(doctor: DoctorRecord): void;
  /** Asks about a live visit first, where the doctor wants one. Stays pending when the patient leaves. */
  checkConfirmVisitedDoctor?(doctor: DoctorRecord): Promise<{ viewShown: boolean }>;
  messageController?: { showDoctorFollowupPeriodHelp(doctor: DoctorRecord): void };
  /** What conversations are, and how they work. */
  openMessagesHelp?(): void;
  /** Explains a case for the service's own doctors, and begins one. */
  startSendCase?(): void;
}

/** The same of the booking platform. */
interface Calendars {
  openBookingUrl?(address: string): void;
}

type Modules = Pick<Services, 'moduleService'>;

export const conversations = ({ moduleService }: Modules): Conversations =>
  moduleService.getModuleByName('messages') as unknown as Conversations;

export const calendars = ({ moduleService }: Modules): Calendars =>
  moduleService.getModuleByName('calendars') as unknown as Calendars;
