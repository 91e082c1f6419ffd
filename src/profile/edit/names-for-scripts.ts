import { addNames } from '../../shell/helpers/add-names';
import type { Services } from '../../shell/services';
import type { NamedEntry } from '../model/patient-profile';
import { ProfileEditViewModel } from './profile-edit-view-model';

/** Values of the form that scripts of clinics access under other names. The key is the name in the scripts, and the
 *  value is the path in the form. */
const places = {
  allInsurers: 'shared.insurers',
  insurances: 'shared.insurances',
  insurerCode: 'shared.insurerCode',
  insurersEnabled: 'shared.insurer.isEnabled',
  insurersLoaded: 'shared.insurer.isVisible',
  multipleInsurersLoaded: 'shared.multipleInsurancesVisible',
  patientTimezone: 'shared.timezone.id',
  regions: 'shared.region.entries',
  regionsEnabled: 'shared.region.isEnabled',
  regionsVisible: 'shared.region.isVisible',
  sexAtBirthOptions: 'shared.sexAtBirth.entries',
  sexAtBirthVisible: 'shared.sexAtBirth.isVisible',
  states: 'shared.state.entries',
  statesEnabled: 'shared.state.isEnabled',
  statesVisible: 'shared.state.isVisible',
  timezoneVisible: 'shared.timezone.isVisible',
};

/** Fields whose value is chosen from a list. The key is the name in the scripts of clinics, and the value is the name
 *  in `shared`. */
const choices = { region: 'region', selectedInsurer: 'insurer', sexAtBirth: 'sexAtBirth', state: 'state' } as const;

const addressFields = ['address', 'address2', 'city', 'zipCode'] as const;

type Form = ProfileEditViewModel & { coreAddressFieldsVisible: boolean };
type Member<Value> = { get(this: Form): Value; set(this: Form, value: Value): void };

const ofPlace = ([name, place]: [string, string]): [string, Member<unknown>] => [
  name,
  {
    get() {
      return this.get(place);
    },
    set(value) {
      this.set(place, value);
    },
  },
];

type Choice = (typeof choices)[keyof typeof choices];

const ofChoice = ([name, choice]: [string, Choice]): [string, Member<NamedEntry | null | undefined>] => [
  name,
  {
    get() {
      const { chosen, entries } = this.shared[choice];
      return chosen ?? entries[0];
    },
    set(entry) {
      this.shared[choice].id = entry?.id ?? '';
    },
  },
];

const ofAddress = (name: (typeof addressFields)[number]): [string, Member<string | undefined>] => [
  name,
  {
    get() {
      return this.shared.address[name] ?? this.profile.coreSharedProfile?.[name];
    },
    set(text) {
      this.shared.address[name] = text;
    },
  },
];

/** List of time zones, with the field names `tz` and `text` that scripts of clinics expect. */
const allTimezones: Member<{ tz: string; text: string }[]> = {
  get() {
    return this.shared.timezone.entries.map(({ id: tz, name: text }) => ({ tz, text }));
  },
  set(zones) {
    this.shared.timezone.entries = zones.map(({ tz: id, text: name }) => ({ id, name }));
  },
};

/** Adds functions and properties to the profile's form that only scripts of clinics use. */
export function publishFormNames({ profileService, user }: Services): void {
  const form = ProfileEditViewModel.prototype as Form;
  const names = {
    get defaultCountryCode() {
      return profileService.getDefaultCountryCode();
    },
    async setCoreAddressFieldsVisible(this: Form) {
      const fields = (await user.getFeatureFlag('patientProps')) as { useCoreAddressFields?: boolean } | undefined;
      this.coreAddressFieldsVisible = Boolean(fields?.useCoreAddressFields);
    },
    getInsuranceId(this: Form, name: string) {
      return this.shared.idOf(name);
    },
    // Functions that scripts of clinics call. They do nothing, because the application itself asks about unsaved
    // changes when the user leaves the form.
    onBeforeUnload() {},
    onBeforeSectionChange() {},
    onBeforeLogout() {},
    replaceBackView() {},
  };
  addNames(form, names);
  const entries = [
    ...Object.entries(places).map(ofPlace),
    ...Object.entries(choices).map(ofChoice),
    ...addressFields.map(ofAddress),
  ];
  Object.defineProperties(form, { ...Object.fromEntries<PropertyDescriptor>(entries), allTimezones });
  form.coreAddressFieldsVisible = false;
  void names.setCoreAddressFieldsVisible.call(form);
}
