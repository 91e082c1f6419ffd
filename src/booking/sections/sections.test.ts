/*
 * Checks where the booking sections lead the patient, depending on the edition's configuration and
 * on whether the application runs in a native shell. The services are fakes that write short
 * strings to a `log` array, and the tests compare that array with the expected steps, so the order
 * of the steps counts too. The calendars tests share one factory, while the payment test builds
 * its own services.
 */
import { afterEach, expect, test } from 'vitest';
import { config } from '../../config';
import { fakeServices } from '../../shell/fake-services';
import { publishForScripts } from '../names-for-scripts';
import { AppointmentsModule } from './appointments-module';
import { CalendarsModule } from './calendars-module';

// `config` is one object shared by the tests and `calendars` writes to it, so without this reset
// an edition would leak into the next test.
afterEach(() => {
  config.ordavioInApp = false;
});

/** Creates the section "calendars". `log` collects the pages that it opens inside the application and outside. */
function calendars({ isNativeShell = false, ordavioInApp = false }) {
  config.ordavioInApp = ordavioInApp;
  const log: string[] = [];
  const services = fakeServices({
    ordavioHelper: {
      getRedirectUrlWithPath: (path, country) => `redirect ${path} ${country}`,
      // An empty page name leaves two spaces in the entry, as in `outside  bg`.
      openOrdavioPage: (page, country) => void log.push(`outside ${page} ${country}`),
      openOrdavioUrl: (url) => void log.push(`outside ${url}`),
    },
    moduleService: { getModuleByName: () => module as never },
    page: { isNativeShell, openPage: (address) => void log.push(address) },
    sectionService: { goToSection: (section) => void log.push(`section ${section}`) },
    user: { customData: { calendarCountry: 'bg' } },
    viewService: { registerViews() {} },
  });
  // The fake `getModuleByName` above refers to `module` before this line. That works because it
  // reads the variable when it is called, and the constructor doesn't call it.
  const module = new CalendarsModule(services);
  // Replaces the method that would navigate to a view, so that the log shows the path it receives.
  module.openBookingPath = (path) => void log.push(`inside ${path}`);
  return { module, log, services };
}

// Inside the application only the path of the address is kept: `/doctor/7?a=1` becomes
// `/doctor/7?book=1`. Outside, the address stays whole. The id `a/1` is encoded as `a%2F1`, so
// that its slash doesn't split the path.
test.each([
  [{ ordavioInApp: true }, ['inside /doctor/7?book=1', 'inside /patient/appointments/a%2F1', 'section calendars']],
  [{}, ['outside https://booking.example/doctor/7?a=1', 'redirect /patient/appointments/a%2F1 de', 'outside  bg']],
  [
    { isNativeShell: true },
    ['outside https://booking.example/doctor/7?a=1', 'outside patient/appointments/a%2F1 de', 'outside  bg'],
  ],
])('the partner’s pages open where the edition has them: %j', (edition, expected) => {
  const { module, log } = calendars(edition);
  module.openBookingUrl('https://booking.example/doctor/7?a=1');
  module.manageAppointment('a/1', 'de');
  module.openStartPage();
  expect(log).toEqual(expected);
});

test('a clinic’s script leads to the search from wherever the patient is', () => {
  const { module, log, services } = calendars({ ordavioInApp: true });
  publishForScripts(services);
  // The cast is needed because the class doesn't declare `ordavioSearch`; it exists after
  // `publishForScripts` has run.
  (module as unknown as { ordavioSearch(): void }).ordavioSearch();
  expect(log).toEqual(['section calendars']);
});

test('an address without a scheme is one as well', () => {
  const { module, log } = calendars({ ordavioInApp: true });
  module.openBookingUrl('booking.example/doctor/7');
  expect(log).toEqual(['inside /doctor/7?book=1']);
});

// `openBooking` is the id of a view in which a booking begins, so one step back is enough.
// `threadView` isn't, so the section opens.
test.each([
  ['openBooking', ['back']],
  ['threadView', ['section appointments']],
])('a payment outside that began in %s leads to %j', async (viewId, expected) => {
  const log: string[] = [];
  const services = fakeServices({
    moduleService: { defaultViewReady: Promise.resolve() },
    navigation: { goBackAndWait: async () => void log.push('back'), goBackToFirstAndWait: async () => {} },
    sectionService: { switchToSection: (section) => void log.push(`section ${section}`) },
    viewService: { registerViews() {}, getCurrentViewId: () => viewId, holdSection: () => false },
  });
  await new AppointmentsModule(services).returnFromPayment();
  expect(log).toEqual(expected);
});
