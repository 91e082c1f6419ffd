import type { SectionModules } from '../shell/navigation/module-registry';
import type { Services } from '../shell/services';

/** The booking platform. Without its member appointments aren't offered. */
interface Calendars {
  openBookingUrl?(address: string): void;
}

type Modules = Pick<Services, 'moduleService'>;

/** What the screens of doctors ask of the conversations. Its operations wait for what they need. */
export const conversations = ({ moduleService }: Modules): SectionModules['messages'] =>
  moduleService.getModuleByName('messages')!;

export const calendars = ({ moduleService }: Modules): Calendars =>
  moduleService.getModuleByName('calendars') as unknown as Calendars;
