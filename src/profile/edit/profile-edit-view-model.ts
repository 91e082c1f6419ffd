import { config } from '../../config';
import { nomenclature, texts } from '../../localization';
import { ownChanges, ownList } from '../../shell/forms/own-changes';
import { hasOwnChanges, type RecordForm, saveOwnChanges } from '../../shell/forms/record-form';
import { validateEmail } from '../../shell/helpers/email';
import type { UnsavedChangesService } from '../../shell/navigation/unsaved-changes-service';
import { RequestError } from '../../shell/requests/request-error';
import type { Services } from '../../shell/services';
import { BACK, plainCopy } from '../../toolkit';
import { birthDateProblem, type DateControlValue } from '../../widgets/dates/chosen-day';
import { codeOf } from '../../widgets/inputs/telephone-code';
import type { PatientProfile } from '../model/patient-profile';
import type { PatientPhone, Sex } from '../model/person';
import { nameRules } from '../rules/names';
import { typedText } from '../rules/typed-text';
import { askSpecific } from '../specific/ask-specific';
import {
  type BloodType,
  eyeColors,
  type HealthEntries,
  hairColors,
  type PropertyValuePair,
} from '../specific/profile-specific-fields';
import { WeightHeightForm } from '../weight-height/weight-height-form';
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
export class ProfileEditViewModel extends WeightHeightForm implements HealthEntries, RecordForm<PatientProfile> {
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
  /** the newest that is known of the person */
  profile: PatientProfile = {};
  /** what the form said at the beginning, or has saved since */
  #first: PatientProfile = {};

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
    this.#first = this.entered;
    // What an edition fills in is to be saved.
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
      const { profileNames, viewService } = this.services;
      if (await profileNames.specific.hasValidationError?.(this)) return undefined;
      const { entered } = this;
      if (!(await saveOwnChanges(this, this.services))) return undefined;
      // Somebody who went on typing meanwhile isn't done.
      if (Object.keys(ownChanges(entered, this.entered, this.#first).changes).length) return undefined;
      this.unsavedChangesService.discardChanges();
      return () => viewService.leave(this);
    });
  }

  /** What the record lacks counts as changed, but for a text that nobody has typed. */
  get opened(): PatientProfile {
    const isThere = ([name, value]: [string, unknown]) =>
      value === '' || this.profile[name as keyof PatientProfile] !== undefined;
    return Object.fromEntries(Object.entries(this.#first).filter(isThere));
  }

  get entered(): PatientProfile {
    const pairs = this.getPropertyValuePairs().map(({ propertyName, value }) => [propertyName, value]);
    const values: PatientProfile = plainCopy(Object.fromEntries(pairs));
    const { fullName } = values;
    return fullName ? { ...values, firstName: `${fullName.firstName} ${fullName.middleName ?? ''}`.trim() } : values;
  }

  readStored(): Promise<PatientProfile> {
    return this.services.profileBindingService.readEdited();
  }

  async saveChanges(changes: PatientProfile, stored: PatientProfile): Promise<void> {
    const updatedProfile = { ...changes, ...this.#listsOnto(changes, stored) };
    const { hasError, message } = await this.hasFieldsValidationError({ ...plainCopy(stored), ...updatedProfile });
    if (hasError) throw new RequestError(message || texts.serverErrorMessage, 400);
    await this.services.profileBindingService.onEditProfileDone({ updatedProfile });
    Object.assign(this.#first, changes);
  }

  readonly textOf = typedText;

  /** The service knows rules that the form doesn't. */
  hasFieldsValidationError(profile: PatientProfile): Promise<Validation> {
    return this.services.requests.postJSON<Validation>('validateProfileFields', { profile });
  }

  hasProfileChanges(): boolean {
    return hasOwnChanges(this);
  }

  /** What the form says of its own accord, as to a newcomer, was never entered. */
  override hasUnsavedChanges(): boolean {
    return super.hasUnsavedChanges() && this.hasProfileChanges();
  }

  protected override get formEntries(): unknown {
    return this.getPropertyValuePairs();
  }

  /** Takes news of the person. Nothing that was typed changes by that. */
  rebind(record: PatientProfile | null): void {
    if (record?._id !== this.profile._id) return;
    const isUntouched = !super.hasUnsavedChanges();
    this.profile = record!;
    this.#showMeasures();
    if (isUntouched) this.keepEntries();
  }

  getPropertyValuePairs(): PropertyValuePair[] {
    const [firstName, lastName] = [this.firstName.trim(), this.lastName.trim()];
    const values: Partial<PatientProfile> = {
      firstName,
      lastName,
      birthYear: this.selectedBirthYear,
      birthDate: plainCopy(this.selectedBirthDate),
      sex: this.sex,
      allergies: this.getAllergiesAsPlainArray(),
      patientPhone: this.preparedPhone(),
      personalEmail: this.personalEmail.trim(),
      weight: this.weightHeightService.preparedWeight(),
      weightUnit: this.weightUnit,
      height: this.weightHeightService.preparedHeight(),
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

  /** Lists are stored as a whole, and another device may have added something. */
  #listsOnto(changes: PatientProfile, { allergies, coreSharedProfile }: PatientProfile): PatientProfile {
    const lists: PatientProfile = {};
    if (changes.allergies !== undefined) {
      const all = ownList(this.#first.allergies ?? [], changes.allergies ?? [], allergies ?? []);
      lists.allergies = all.length ? all : changes.allergies && [];
    }
    if (changes.coreSharedProfile) lists.coreSharedProfile = this.shared.onto(coreSharedProfile);
    return lists;
  }

  /** The phone may have measured something meanwhile. What was typed stays. */
  #showMeasures(): void {
    const { heightUnit, profile, weightHeightService, weightUnit } = this;
    const record = { ...profile, heightUnit, weightUnit };
    if (weightHeightService.preparedWeight() === this.#first.weight) {
      weightHeightService.initWeight(record);
      this.#first.weight = weightHeightService.preparedWeight();
    }
    if (weightHeightService.preparedHeight() === this.#first.height) {
      weightHeightService.initHeight(record);
      this.#first.height = weightHeightService.preparedHeight();
    }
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
