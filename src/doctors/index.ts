import { texts } from '../localization';
import { placeholderModule } from '../shell/placeholder/section-placeholder';
import { sectionIcons } from '../shell/section-icons';
import type { Services } from '../shell/services';
import { appointmentsView, calendarsView, searchView } from './views';

export type { AssociatedDoctor } from './model/associated-doctor';
export type { DirectoryDoctor } from './model/directory-doctor';
export type {
  AwayMode,
  DoctorAssets,
  DoctorPatientSetting,
  DoctorTitle,
  RatingScore,
  SpecialtyCode,
} from './model/doctor-parts';
export type { DoctorRecord } from './model/doctor-record';
export { DoctorStatus } from './model/doctor-status';
export { DataVisibility, type Share } from './model/share';

/** Notifications that `services.payloadTypes` hands to this feature. */
export type DoctorsPayloadType = 'doctorStatusChange' | 'protocolNotification';

/** Links and requests that `services.appRequests` hands to this feature. */
export type DoctorsAppRequest = 'protocol' | 'form-type' | 'form-id';

export function registerDoctors(services: Services): void {
  const search = placeholderModule(services, searchView, {
    icon: sectionIcons.search,
    title: texts.search,
    text: texts.searchComing,
  });
  const calendars = placeholderModule(services, calendarsView, {
    icon: sectionIcons.calendar,
    title: texts.bookAppointmentTitle,
    text: texts.calendarsComing,
  });
  const appointments = placeholderModule(services, appointmentsView, {
    icon: sectionIcons.calendar,
    title: texts.appointments,
    text: texts.appointmentsComing,
  });
  services.moduleService.register('search', search);
  services.moduleService.register('calendars', calendars);
  services.moduleService.register('appointments', appointments);
}
