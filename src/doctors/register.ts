import { config } from '../config';
import { texts } from '../localization';
import { openSection } from '../shell/navigation/open-section';
import { placeholderModule } from '../shell/placeholder/section-placeholder';
import { sectionIcons } from '../shell/section-icons';
import type { Services } from '../shell/services';
import { OrdavioHelper } from './partner/ordavio-helper';
import { SearchModule } from './search/landing/search-module';
import { doctorsListView, doctorViews } from './views';

const DOCTORS_ICON =
  'M9.5 11.5a4.5 4.5 0 1 0 0-9 4.5 4.5 0 0 0 0 9zM1.5 20.5a8 7.2 0 0 1 16 0zM18.2 4.5h2.4v2.7h2.7v2.4h-2.7v2.7h-2.4V9.6h-2.7V7.2h2.7z';

export function registerDoctors(services: Services): void {
  services.featureParts.add('directory', {
    needs: ['profile'],
    load: async () => (await import('./directory-service')).createDirectoryService,
  });
  services.featureParts.add('doctors', {
    needs: ['directory', 'payments', 'profile'],
    load: async () => (await import('./services')).createDoctorServices,
  });
  services.viewService.registerViews(doctorViews);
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
  services.moduleService.register('search', new SearchModule(services));
  services.moduleService.register('calendars', calendars);
  services.moduleService.register('appointments', appointments);
  services.profileRows.push({
    name: 'doctors',
    text: texts.mySpecialists,
    icon: DOCTORS_ICON,
    group: 'family',
    order: 10,
    isOfParent: true,
    open: () => openDoctorsList(services),
  });
  registerPayloads(services);
  registerRequests(services);
  registerPartner(services);
}

/** The header menu asks for the partner's addresses as soon as it can, so it can only once the patient's key is there. */
function registerPartner(services: Services): void {
  const { app, page, publicNames, userStart } = services;
  const $ordavioHelper = new OrdavioHelper(services);
  services.ordavioHelper = $ordavioHelper;
  void userStart.ready.then(() => publicNames.ofPage({ $ordavioHelper }));
  // Where all of a country's booking is the partner's, the logo leads there.
  const { featuresConfig, fixedCountryCode } = config;
  if (!fixedCountryCode || !featuresConfig.ordavioIntegrationEnabled) return;
  app.tabStrip.unbind('home');
  app.tabStrip.bind('home', () => page.openPage($ordavioHelper.getRedirectUrl('', fixedCountryCode)));
}

function openDoctorsList(services: Services): void {
  services.viewService.navigateToView(doctorsListView, async () => {
    const [{ DoctorsListViewModel }] = await Promise.all([
      import('./list/doctors-list-view-model'),
      services.featureParts.ready('doctors'),
    ]);
    const viewModel = new DoctorsListViewModel(services);
    void viewModel.load();
    return viewModel;
  });
}

/** Doctors and care protocols are shown in the profile. */
function registerPayloads({ moduleService, payloadTypes }: Services): void {
  const profile = () => moduleService.getModuleByName('profile');
  payloadTypes.register('doctorStatusChange', {
    process: (payload) => profile()?.processPendingMessage(payload),
    section: 'profile',
  });
  payloadTypes.register('protocolNotification', { process: () => profile()?.refresh() });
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
