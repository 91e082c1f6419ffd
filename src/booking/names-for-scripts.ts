import { addNames } from '../shell/helpers/add-names';
import type { Services } from '../shell/services';
import { BACK } from '../toolkit';
import type { FormSteps } from './forms/home-forms';
import type { PartnerSectionModule } from './sections/partner-section-module';

/** What scripts of editions find of the booking sections beside what the application calls itself. */
export function publishForScripts({ moduleService, navigation }: Services): void {
  const calendars = moduleService.getModuleByName('calendars')!;
  // Our own forms ask these, too.
  const steps: FormSteps = {
    sendFormData: async (...facts) => (await calendars.homeForms()).sendFormData(...facts),
    navigateAfterForm: async () => (await calendars.homeForms()).navigateAfterForm(),
  };
  addNames(calendars, {
    ordavioSearch: () => calendars.openStartPage(),
    onSkipSearchForm: () => navigation.navigate(BACK),
    // They are registered with the module.
    registered: true,
    registerViews() {},
    get homeFormsPromise() {
      return calendars.homeForms().then((forms) => forms.read());
    },
    ...steps,
  });
  for (const module of [calendars, moduleService.getModuleByName('appointments')!]) addNames(module, pageOf(module));
}

const pageOf = (module: PartnerSectionModule) => ({
  get currentViewModel() {
    return module.page;
  },
});
