import { addNames } from '../shell/helpers/add-names';
import type { Services } from '../shell/services';
import { BACK } from '../toolkit';
import type { FormSteps } from './forms/home-forms';
import type { PartnerSectionModule } from './sections/partner-section-module';

/** Adds members for a clinic's scripts to the modules of the booking sections. */
export function publishForScripts({ moduleService, navigation }: Services): void {
  const calendars = moduleService.getModuleByName('calendars')!;
  // The application calls these functions through the module, so scripts can replace them there.
  const steps: FormSteps = {
    sendFormData: async (...facts) => (await calendars.homeForms()).sendFormData(...facts),
    navigateAfterForm: async () => (await calendars.homeForms()).navigateAfterForm(),
  };
  addNames(calendars, {
    ordavioSearch: () => calendars.openStartPage(),
    onSkipSearchForm: () => navigation.navigate(BACK),
    // Scripts may still call `registerViews`. It does nothing, because the views are registered together with the
    // module.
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
