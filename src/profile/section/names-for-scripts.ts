import { shallowRef } from 'vue';
import { config } from '../../config';
import { nomenclature, texts } from '../../localization';
import { addNames } from '../../shell/helpers/add-names';
import type { Services } from '../../shell/services';
import { publishFormNames } from '../edit/names-for-scripts';
import { displayFormatters } from '../home/display-formatters';
import type { ProfileHomeViewModel } from '../home/profile-home-view-model';

/** Fields of the record that clinics' markup on the first screen shows. */
const fields = ['firstName', 'lastName', 'weight', 'weightUnit', 'height', 'birthYear', 'birthDate'] as const;

const events = ['profileEditRequested', 'profileEditDone', 'addAllergyRequested', 'allergySuggestionSelected'] as const;

/** Returns properties with the values that the patient shares with the booking partner, for scripts and markup of
 *  clinics. */
function sharedNames(home: ProfileHomeViewModel, { user }: Services) {
  const usualZone = shallowRef('');
  void user.getFeatureFlag('defaultTimezone').then((zone) => {
    usualZone.value = String(zone ?? '');
  });
  const shared = () => home.profile?.coreSharedProfile;
  return {
    get region() {
      return shared()?.region;
    },
    get state() {
      return shared()?.state;
    },
    get sexAtBirth() {
      return shared()?.sexAtBirth;
    },
    get patientTimezone() {
      return shared()?.patientTimezone || usualZone.value;
    },
    get insuranceVisible() {
      return config.featuresConfig.ordavioSharedFields.insurances;
    },
    get insurance() {
      return config.featuresConfig.ordavioSharedFields.insurances ? shared()?.insurance : undefined;
    },
  };
}

const homeNames = (home: ProfileHomeViewModel) => ({
  get sex() {
    return home.profile?.sex ?? '';
  },
  get patientPhoneVal() {
    return home.profile?.patientPhone;
  },
  get familyMembers() {
    return home.profile?.familyMembers ?? [];
  },
  get allergies() {
    return (home.profile?.allergies ?? []).map((name) => ({ name }));
  },
  get noAllergiesText() {
    return home.profile ? texts.noAllergies : texts.notShared;
  },
  get noDataText() {
    return home.profile ? texts.notSet : texts.notShared;
  },
  genders: [
    { value: '', text: texts.notSet },
    ...nomenclature.sex.map(({ value }) => ({ value, text: nomenclature.getText('sex', value as number) })),
  ],
});

/** Publishes functions, properties and events of the profile for scripts and markup of clinics. The application itself
 *  doesn't use them. */
export function publishForScripts(services: Services): void {
  const { moduleService, navigation, profileBindingService, profileService, publicNames } = services;
  const module = moduleService.getModuleByName('profile')!;
  const { homeViewModel: home } = profileBindingService;
  Object.assign(home, displayFormatters(home));
  addNames(home, homeNames(home));
  addNames(home, sharedNames(home, services));
  for (const name of fields) Object.defineProperty(home, name, { get: () => home.profile?.[name], configurable: true });
  addNames(module, {
    get profileViewLoaded() {
      return profileService.profile();
    },
    checkShouldPreloadView: () => module.openMfaSettings(),
    // Scrolls the current view to the top. Scripts call this function only while the list of allergies is open.
    resetAllergyScroller: () => navigation.resetCurrentViewScroller(),
  });
  publicNames.addTo('profile', Object.fromEntries(events.map((name) => [name, name])));
  publishFormNames(services);
  raiseEvents(profileBindingService);
}

type Raise = (event: (typeof events)[number], record: object) => void;

/** Triggers events for scripts of clinics when the user opens the profile's form, saves it, or adds an allergy. The
 *  application itself doesn't need these events. */
function raiseEvents(binding: Services['profileBindingService']): void {
  const { homeViewModel: home } = binding;
  const [onEdit, onDone, onAddAllergy] = [home.onEditTapped, binding.onEditProfileDone, binding.onAddAllergy];
  const raiseOn = (viewModel?: object) => (viewModel as { trigger: Raise } | undefined)?.trigger.bind(viewModel);
  Object.assign(home, {
    onEditTapped() {
      raiseOn(home)?.('profileEditRequested', {});
      onEdit.call(home);
    },
  });
  Object.assign(binding, {
    onEditProfileDone(...[change, form]: Parameters<typeof onDone>) {
      raiseOn(form ?? binding.editViewModel)?.('profileEditDone', change);
      return onDone.call(binding, change, form);
    },
    onAddAllergy() {
      raiseOn(binding.editViewModel)?.('addAllergyRequested', {});
      onAddAllergy.call(binding);
    },
  });
}
