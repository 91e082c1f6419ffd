import { config } from '../config';
import { openSection } from '../shell/navigation/open-section';
import type { Services } from '../shell/services';
import { OrdavioHelper } from './partner/ordavio-helper';
import { AppointmentsModule } from './sections/appointments-module';
import { CalendarsModule } from './sections/calendars-module';
import { confirmAppointmentView } from './views';

export function registerBooking(services: Services): void {
  const { appRequests, moduleService, viewService } = services;
  const calendars = new CalendarsModule(services);
  moduleService.register('calendars', calendars);
  moduleService.register('appointments', new AppointmentsModule(services));
  viewService.registerViews([confirmAppointmentView]);
  publishHelper(services);

  const searchForm = async (formId?: string) => {
    await openSection(services, 'calendars', () => calendars.showSearchForm(formId));
    // A link may contain `form-type` as well as `form-id`, and each of them opens a search form. `form-type` is
    // therefore removed here, so that the default form doesn't open after this one.
    appRequests.end('form-type');
  };
  appRequests.register('form-id', searchForm, { isAlone: true });
  appRequests.register('form-type', () => searchForm(), { isAlone: true });
  appRequests.register('/confirm/', async (token) => {
    const loading = Promise.all([
      import('./confirmation/appointment-confirmation-service'),
      services.featureParts.ready('messages'),
    ]);
    const confirm = async () => {
      const [{ AppointmentConfirmationService }] = await loading;
      await new AppointmentConfirmationService(services).open(token);
    };
    await Promise.all([loading, openSection(services, 'messages', confirm)]);
  });
}

function publishHelper(services: Services): void {
  const { app, page, publicNames, userStart } = services;
  const $ordavioHelper = new OrdavioHelper(services);
  services.ordavioHelper = $ordavioHelper;
  // Publishes the helper only when the user is known. As soon as it is published, the menu builds links with it that
  // sign the patient in at the booking partner, and these links contain the user's data.
  void userStart.ready.then(() => publicNames.ofPage({ $ordavioHelper }));
  // Clicking the logo in the tab strip triggers "home", which normally opens the default section. In editions that book
  // appointments with the partner and set `fixedCountryCode`, it opens the partner's site instead.
  const { featuresConfig, fixedCountryCode } = config;
  if (!fixedCountryCode || !featuresConfig.ordavioIntegrationEnabled) return;
  app.tabStrip.unbind('home');
  app.tabStrip.bind('home', () => page.openPage($ordavioHelper.getRedirectUrl('', fixedCountryCode)));
}
