import { config } from '../../config';
import { nomenclature, texts } from '../../localization';
import { validateEmail } from '../../shell/helpers/email';
import type { UnsavedChangesService } from '../../shell/navigation/unsaved-changes-service';
import type { Services } from '../../shell/services';
import { BACK, plainCopy } from '../../toolkit';
import { birthDateProblem, type DateControlValue } from '../../widgets/dates/chosen-day';
import { codeOf } from '../../widgets/inputs/telephone-code';
import type { PatientProfile } from '../model/patient-profile';
import type { PatientPhone, Sex } from '../model/person';
import { nameRules } from '../rules/names';
import { askSpecific } from '../specific/ask-specific';
import {
  type BloodType,
  eyeColors,
  type HealthEntries,
  hairColors,
  type PropertyValuePair,
} from '../specific/profile-specific-fields';
import { WeightHeightForm } from '../weight-height/weight-height-form';
import { isSameValue, type ProfileUpdate, prepareProfileUpdate } from './profile-changes';
import { SharedFields } from './shared-fields';

type Needs = Pick<
  Services,
  | 'activeProfileService'
  | 'dialogs'
  | 'loadingTool'
  | 'navigation'
  | 'profileBindingService'
  | 'profileNames'
  | 'profileService'
  | 'reports'
  | 'requests'
  | 'site'
  | 'user'
  | 'viewService'
  | 'weightHeightService'
>;

interface Validation {
  hasError?: boolean;
  message?: string;
}

/** An empty entry is no change of a text that was never there. */
const textOf = (typed: string, stored?: string) => (typed || stored ? typed : stored);

/** What was entered, with what has come into the stored list meanwhile and without what has gone from it. */
function withNews(entered: { name: string }[], before?: string[] | null, now?: string[] | null): { name: string }[] {
  const isIn = (list: string[] | null | undefined, name: string) => Boolean(list?.includes(name));
  const isNew = (name: string) => !isIn(before, name) && !entered.some((entry) => entry.name === name);
  return [
    ...entered.filter(({ name }) => isIn(now, name) || !isIn(before, name)),
    ...(now ?? []).filter(isNew).map((name) => ({ name })),
  ];
}

/** The row that was pressed. Scripts of editions hand over the whole press. */
interface RowPress {
  data: object;
  preventDefault?(): void;
}

function removeRow(rows: object[], press: RowPress): void {
  press.preventDefault?.();
  const index = rows.indexOf(press.data);
  if (index >= 0) rows.splice(index, 1);
}

/** All that a person says of themselves. Nothing is saved before "Update", and only what differs. */
export class ProfileEditViewModel extends WeightHeightForm implements HealthEntries {
  readonly withMiddleName = config.featuresConfig.profileMiddleNameEnabled;
  readonly contactInfoVisible = config.isWhiteLabel;
  firstName = '';
  middleName = '';
  lastName = '';
  personalEmail = '';
  /** its code with a "+" */
  patientPhone: PatientPhone = { code: '', phoneNumber: '' };
  editBirthDate: DateControlValue = { dateObj: null, validationError: null };
  /** Birth dates are saved in two fields, and a year may be known without its day. */
  selectedBirthYear: PatientProfile['birthYear'];
  selectedBirthDate: PatientProfile['birthDate'];
  sex: Sex = 0;
  readonly genders = [
    { value: 0, text: texts.notSet },
    ...nomenclature.sex.map(({ value }) => ({ value, text: nomenclature.getText('sex', value) })),
  ] as { value: Sex; text: string }[];
  allergies: { name: string }[] = [];
  /** The person says that there are none. */
  noAllergiesExplicit = false;
  readonly eyeColors = eyeColors();
  readonly hairColors = hairColors();
  eyeColor = '';
  hairColor = '';
  bloodType?: PatientProfile['bloodType'];
  rhesusFactor?: PatientProfile['rhesusFactor'];
  bloodTypes: BloodType[] = [];
  selectedBloodType: BloodType | null = null;
  shared!: SharedFields;
  /** the record that the entries are compared with */
  profile: PatientProfile = {};
  /** entries that were never touched and have meanwhile been changed elsewhere */
  readonly #outdated = new Map<string, unknown>();

  constructor(
    private readonly services: Needs,
    record: PatientProfile,
    /** id of the entry that the screen opens with */
    readonly focusElementId = '',
  ) {
    super(services);
    this.init(record);
  }

  /** Fills the form. */
  init(record: PatientProfile): void {
    const { services } = this;
    const { allergies, birthDate = null, sex } = record;
    this.profile = record;
    const fullName = this.withMiddleName ? record.fullName : undefined;
    this.firstName = fullName?.firstName ?? record.firstName ?? '';
    this.middleName = fullName?.middleName ?? '';
    this.lastName = record.lastName ?? '';
    this.personalEmail = record.personalEmail ?? '';
    this.patientPhone = this.initPatientPhone(record.patientPhone);
    this.editBirthDate = { dateObj: birthDate, validationError: birthDate ? false : null };
    this.selectedBirthYear = record.birthYear;
    this.selectedBirthDate = record.birthDate;
    this.sex = sex ?? 0;
    this.allergies = (allergies ?? []).map((name) => ({ name }));
    this.noAllergiesExplicit = allergies === null;
    this.shared = new SharedFields(services, record.coreSharedProfile);
    askSpecific(services, 'initializeEdit', this, record);
    askSpecific(services, 'initializeBase', this, record);
    this.weightHeightService.initWeight(record);
    this.weightHeightService.initHeight(record);
    askSpecific(services, 'initializeEditAfter', this, record);
    this.keepEntries();
  }

  get unsavedChangesService(): UnsavedChangesService {
    return this.services.viewService.unsavedChangesOf(this);
  }

  onDateBirthChange(value: DateControlValue): void {
    this.editBirthDate = value;
    this.selectedBirthDate = plainCopy(value.dateObj);
    this.selectedBirthYear = this.selectedBirthDate?.year ?? '';
  }

  onAddAllergyTapped(): void {
    this.services.profileBindingService.onAddAllergy();
  }

  addAllergy(name: string): void {
    this.allergies.push({ name });
  }

  onDeleteAllergy(press: RowPress): void {
    removeRow(this.allergies, press);
  }

  onAddInsuranceTapped(): void {
    this.shared.insurances.push({ id: '', name: texts.notSet, code: '' });
  }

  onDeleteInsuranceTapped(press: RowPress): void {
    removeRow(this.shared.insurances, press);
  }

  onDiscardChanges(): void {
    this.unsavedChangesService.discardChanges();
    this.services.navigation.navigate(BACK);
  }

  async onDone(): Promise<void> {
    if (this.#hasProblem()) return;
    await this.submit(async () => {
      const { loadingTool, profileBindingService, profileNames, viewService } = this.services;
      if (await profileNames.specific.hasValidationError?.(this)) return;
      // A list is saved as a whole: it must not take away what another device has added.
      if (this.#hasOtherAllergies()) await loadingTool.guardSlowSave(this.services.profileService.refreshProfile());
      const { changes, hasChanges, newProfile } = this.prepareProfileUpdate();
      const sent = this.#entries();
      if (hasChanges) {
        const { hasError, message } = await loadingTool.guardSlowSave(this.hasFieldsValidationError(newProfile));
        if (hasError) return this.fail(message || texts.serverErrorMessage);
      }
      return async () => {
        await profileBindingService.onEditProfileDone({ updatedProfile: hasChanges ? changes : null });
        loadingTool.tellSaved();
        // Somebody who went on typing meanwhile isn't done.
        if (this.#entries() !== sent) return;
        this.unsavedChangesService.discardChanges();
        return () => viewService.leave(this);
      };
    });
  }

  /** The service knows rules that the form doesn't. */
  hasFieldsValidationError(profile: PatientProfile): Promise<Validation> {
    return this.services.requests.postJSON<Validation>('validateProfileFields', { profile });
  }

  hasProfileChanges(): boolean {
    return this.prepareProfileUpdate().hasChanges;
  }

  /** What the form says of its own accord, as to a newcomer, was never entered. */
  override hasUnsavedChanges(): boolean {
    return super.hasUnsavedChanges() && this.hasProfileChanges();
  }

  protected override get formEntries(): unknown {
    return this.getPropertyValuePairs();
  }

  prepareProfileUpdate(): ProfileUpdate {
    const current = this.getPropertyValuePairs().filter(
      ({ propertyName, value }) =>
        !this.#outdated.has(propertyName) || !isSameValue(this.#outdated.get(propertyName), value),
    );
    return prepareProfileUpdate(current, plainCopy(this.profile));
  }

  /** Takes news of the person. What was typed stays; all else must not go back to what it was. */
  rebind(record: PatientProfile | null): void {
    if (record?._id !== this.profile._id) return;
    const isUntouched = !super.hasUnsavedChanges();
    for (const { propertyName, value } of this.getPropertyValuePairs())
      if (isSameValue(value, plainCopy(this.profile[propertyName])) && !isSameValue(value, record![propertyName]))
        this.#outdated.set(propertyName, value);
    this.allergies = withNews(this.allergies, this.profile.allergies, record!.allergies);
    const before = this.profile;
    this.profile = record!;
    this.#showMeasures(before);
    if (isUntouched) this.keepEntries();
  }

  getPropertyValuePairs(): PropertyValuePair[] {
    const { profile } = this;
    const [firstName, lastName] = [this.firstName.trim(), this.lastName.trim()];
    const { weightHeightService } = this;
    const values: Partial<PatientProfile> = {
      firstName: textOf(firstName, profile.firstName),
      lastName: textOf(lastName, profile.lastName),
      birthYear: this.selectedBirthYear,
      birthDate: plainCopy(this.selectedBirthDate),
      sex: this.sex,
      allergies: this.getAllergiesAsPlainArray(),
      patientPhone: this.preparedPhone(),
      personalEmail: textOf(this.personalEmail.trim(), profile.personalEmail),
      weight: weightHeightService.preparedWeight(),
      weightUnit: this.weightUnit,
      height: weightHeightService.preparedHeight(),
      heightUnit: this.heightUnit,
      coreSharedProfile: this.shared.value,
    };
    if (this.withMiddleName) values.fullName = { firstName, middleName: this.middleName.trim(), lastName };
    const pairs = Object.entries(values).map(([name, value]) => ({
      propertyName: name as keyof PatientProfile,
      value,
    }));
    return [...pairs, ...askSpecific(this.services, 'getPropertyValues', this)];
  }

  getAllergiesAsPlainArray(): string[] | null {
    if (!this.allergies.length && this.noAllergiesExplicit) return null;
    return this.allergies.map(({ name }) => name);
  }

  /** As the form shows it. */
  initPatientPhone(phone?: PatientPhone): PatientPhone {
    const code = phone ? `+${phone.code}` : this.services.profileService.getDefaultCountryCode();
    return { code, phoneNumber: phone?.phoneNumber ?? '' };
  }

  /** As it is stored. */
  preparedPhone({ code, phoneNumber } = this.patientPhone): PatientPhone {
    return { code: code.replace('+', ''), phoneNumber };
  }

  /** Takes an entry of the country list, such as "Bulgaria +359". */
  onSelectedCodeOptionChange(choice: string): void {
    this.patientPhone.code = codeOf(choice) || choice;
  }

  protected override fail(error: unknown): void {
    void this.services.dialogs.showMessage(error, undefined, { title: texts.notSaved });
  }

  #hasOtherAllergies(): boolean {
    return !isSameValue(this.getAllergiesAsPlainArray(), plainCopy(this.profile.allergies));
  }

  #entries(): string {
    return JSON.stringify(this.getPropertyValuePairs());
  }

  /** The phone may have measured something meanwhile. What was typed stays. */
  #showMeasures({ height, weight }: PatientProfile): void {
    const { heightUnit, profile, weightHeightService, weightUnit } = this;
    const record = { ...profile, heightUnit, weightUnit };
    if (weightHeightService.preparedWeight() === (weight || null)) weightHeightService.initWeight(record);
    if (weightHeightService.preparedHeight() === (height || null)) weightHeightService.initHeight(record);
  }

  #hasProblem(): boolean {
    const email = this.personalEmail.trim();
    const wrongDay = birthDateProblem(this.editBirthDate);
    if (wrongDay) this.refuse('editBirthDate', wrongDay);
    else if (this.contactInfoVisible && email && !validateEmail(email))
      this.refuse('personalEmail', texts.invalidEmail);
    else if (this.profile.parentId && !nameRules.validateNames(this.firstName.trim(), this.lastName.trim()))
      this.refuse(this.firstName.trim() ? 'lastName' : 'firstName', texts.invalidNameMessage);
    else return !this.validateHeight();
    return true;
  }
}
