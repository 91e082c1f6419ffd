import { texts } from '../localization';
import { openSection } from '../shell/navigation/open-section';
import { placeholderModule } from '../shell/placeholder/section-placeholder';
import { sectionIcons } from '../shell/section-icons';
import type { Services } from '../shell/services';

export function registerDoctors(services: Services): void {
  services.featureParts.add('doctors', {
    needs: ['payments', 'profile'],
    load: async () => (await import('./services')).createDoctorServices,
  });
  const search = placeholderModule(services, 'search', {
    icon: sectionIcons.search,
    title: texts.search,
    text: texts.searchComing,
  });
  const calendars = placeholderModule(services, 'calendars', {
    icon: sectionIcons.calendar,
    title: texts.bookAppointmentTitle,
    text: texts.calendarsComing,
  });
  const appointments = placeholderModule(services, 'appointments', {
    icon: sectionIcons.calendar,
    title: texts.appointments,
    text: texts.appointmentsComing,
  });
  services.moduleService.register('search', search);
  services.moduleService.register('calendars', calendars);
  services.moduleService.register('appointments', appointments);
  registerPayloads(services);
  registerRequests(services);
}

/** Doctors and care protocols are shown in the profile. */
function registerPayloads({ moduleService, payloadTypes }: Services): void {
  const refresh = () => moduleService.getModuleByName('profile')?.refresh?.();
  payloadTypes.register('doctorStatusChange', { process: refresh, section: 'profile' });
  payloadTypes.register('protocolNotification', { process: refresh });
}

function registerRequests(services: Services): void {
  const { appRequests, page } = services;
  const protocol = (path: string) => {
    // A protocol with a tab of its own names its section. The others are shown in the profile.
    const section = /^tab-([^+]+)/.exec(path)?.[1];
    return openSection(services, section && page.sections.includes(section) ? section : 'profile');
  };
  appRequests.register('protocol', protocol, { isAlone: true });
  const searchForm = () => {
    // The site asks for a form by its type, its id or both.
    appRequests.take('form-type');
    return openSection(services, 'calendars');
  };
  appRequests.register('form-id', searchForm, { isAlone: true });
  appRequests.register('form-type', searchForm, { isAlone: true });
}
