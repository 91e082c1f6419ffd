import { addNames } from '../shell/helpers/add-names';
import type { Services } from '../shell/services';
import { BACK } from '../toolkit';
import type { PartnerSectionModule } from './sections/partner-section-module';

/** What scripts of editions find of the booking sections beside what the application calls itself. */
export function publishForScripts({ moduleService, navigation }: Services): void {
  const calendars = moduleService.getModuleByName('calendars')!;
  addNames(calendars, {
    ordavioSearch: () => calendars.prepareDefaultView(() => {}),
    onSkipSearchForm: () => navigation.navigate(BACK),
    // They are registered with the module.
    registered: true,
    registerViews() {},
    get homeFormsPromise() {
      return calendars.readForms();
    },
  });
  for (const module of [calendars, moduleService.getModuleByName('appointments')!]) addNames(module, pageOf(module));
}

const pageOf = (module: PartnerSectionModule) => ({
  get currentViewModel() {
    return module.page;
  },
});
