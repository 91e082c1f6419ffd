import { config } from '../../config';
import { nomenclature, texts } from '../../localization';
import { chosen, hasOwnChanges, type RecordForm, saveOwnChanges } from '../../shell/forms/record-form';
import type { FormServices } from '../../shell/forms/screen-form';
import { validateEmail } from '../../shell/helpers/email';
import type { UnsavedChangesService } from '../../shell/navigation/unsaved-changes-service';
import { RequestError } from '../../shell/requests/request-error';
import { BACK, plainCopy } from '../../toolkit';
import { birthDateProblem, type DateControlValue } from '../../widgets/dates/chosen-day';
import { codeOf, plainCodeOf } from '../../widgets/inputs/telephone-code';
import type { CoreSharedProfile, PatientProfile } from '../model/patient-profile';
import type { PatientPhone, Sex } from '../model/person';
import { nameRules } from '../rules/names';
import { phoneText } from '../rules/phone-text';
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

type Used =
  | 'profileBindingService'
  | 'profileNames'
  | 'profileService'
  | 'reports'
  | 'requests'
  | 'site'
  | 'user'
  | 'weightHeightService';

interface Validation {
  hasError?: boolean;
  message?: string;
}

/** Press of the button that removes a row. `data`: the row. Scripts of clinics pass a browser event that also has this
 *  field. */
interface RowPress {
  data: object;
  preventDefault?(): void;
}

function removeRow(rows: object[], press: RowPress): void {
  press.preventDefault?.();
  const index = rows.indexOf(press.data);
  if (index >= 0) rows.splice(index, 1);
}

type Fields = Omit<PatientProfile, 'coreSharedProfile'> & CoreSharedProfile;

/** When two devices change a profile, their changes are merged entry by entry. So fields that belong together are one
 *  entry here. Otherwise, the blood group from one device and the rhesus factor from the other could become a wrong
 *  blood type. */
const entriesWith = ({ birthDate, birthYear, bloodType, rhesusFactor, ...others }: Fields) => ({
  ...others,
  birth: { birthDate, birthYear },
  blood: { bloodType, rhesusFactor },
});
type Entries = Partial<ReturnType<typeof entriesWith>>;

/** Form with a person's profile. Changes are saved only when the user presses "Update". */
export class ProfileEditViewModel
  extends WeightHeightForm<Used>
  implements HealthEntries, RecordForm<Entries, PatientProfile>
{
  readonly withMiddleName = config.featuresConfig.profileMiddleNameEnabled;
  readonly contactInfoVisible = config.isWhiteLabel;
  firstName = '';
  middleName = '';
  lastName = '';
  personalEmail = '';
  /** telephone number; its code begins with "+" */
  patientPhone: PatientPhone = { code: '', phoneNumber: '' };
  editBirthDate: DateControlValue = { dateObj: null, validationError: null };
  /** Birth dates are stored in two fields, because sometimes only the year is known. */
  selectedBirthYear: PatientProfile['birthYear'];
  selectedBirthDate: PatientProfile['birthDate'];
  sex: Sex = 0;
  readonly genders = [
    { value: 0, text: texts.notSet },
    ...nomenclature.sex.map(({ value }) => ({ value, text: nomenclature.getText('sex', value) })),
  ] as { value: Sex; text: string }[];
  allergies: { name: string }[] = [];
  /** true if the person has confirmed that there are no allergies */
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
  /** latest known record of the person */
  profile: PatientProfile = {};
  opened: Entries = {};
  readonly words = {
    eyeColor: chosen,
    hairColor: chosen,
    patientTimezone: chosen,
    patientPhone: phoneText,
    insurances: (rows: CoreSharedProfile['insurances'] = []) =>
      rows.map(({ code, name }) => `${name} ${code}`).join(', '),
  } as const;

  constructor(
    services: FormServices<Used>,
    record: PatientProfile,
    /** id of the field that gets the focus when the screen opens */
    readonly focusElementId = '',
  ) {
    super(services);
    this.init(record);
  }

  /** Fills the form with a record. */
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
    this.opened = this.entered;
    // The clinic's script is called only after `opened` is set. Values that it fills in then count as changes, and are
    // saved.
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
      if (!(await saveOwnChanges(this, this.services))) return undefined;
      // If the user has typed something during the save, the form stays open.
      if (this.hasProfileChanges()) return undefined;
      return () => viewService.leave(this);
    });
  }

  /** Returns whether the form has a value for a field that is missing in the person's record. Always false for the
   *  fields in `shared`. */
  isMissing(name: keyof Entries): boolean {
    const entry = this.entered[name];
    return (
      !(name in this.shared.entries) && !(name in this.entriesOf(this.profile)) && entry !== undefined && entry !== ''
    );
  }

  entriesOf({ coreSharedProfile, ...fields }: PatientProfile): Entries {
    return entriesWith({ ...fields, ...coreSharedProfile });
  }

  get entered(): Entries {
    const pairs = this.getPropertyValuePairs().map(({ propertyName, value }) => [propertyName, value]);
    const { coreSharedProfile: _, ...values }: PatientProfile = Object.fromEntries(pairs);
    const { firstName = '', middleName = '' } = values.fullName ?? {};
    const names = values.fullName && { firstName: `${firstName} ${middleName}`.trim() };
    return plainCopy(entriesWith({ ...values, ...names, ...this.shared.entries }));
  }

  async readStored(): Promise<PatientProfile> {
    this.profile = await this.services.profileService.readStoredProfile(this.profile);
    return this.profile;
  }

  async saveChanges({ birth, blood, ...others }: Entries, stored: PatientProfile): Promise<void> {
    const isShared = ([name]: [string, unknown]) => name in this.shared.entries;
    const entries = Object.entries({ ...others, ...birth, ...blood });
    const updatedProfile: PatientProfile = Object.fromEntries(entries.filter((entry) => !isShared(entry)));
    const shared: CoreSharedProfile = Object.fromEntries(entries.filter(isShared));
    if (Object.keys(shared).length)
      updatedProfile.coreSharedProfile = this.shared.onto(stored.coreSharedProfile, shared);
    const { hasError, message } = await this.hasFieldsValidationError({ ...plainCopy(stored), ...updatedProfile });
    if (hasError) throw new RequestError(message || texts.serverErrorMessage, 400);
    await this.services.profileBindingService.onEditProfileDone({ updatedProfile }, this);
    this.profile = { ...stored, ...updatedProfile };
  }

  /** Checks the fields with rules that only the service knows. */
  hasFieldsValidationError(profile: PatientProfile): Promise<Validation> {
    return this.services.requests.postJSON<Validation>('validateProfileFields', { profile });
  }

  hasProfileChanges(): boolean {
    return hasOwnChanges(this);
  }

  /** Returns whether the user has entered anything that isn't saved. Default values of the form don't count. */
  override hasUnsavedChanges(): boolean {
    return super.hasUnsavedChanges() && this.hasProfileChanges();
  }

  protected override get formEntries(): unknown {
    return this.getPropertyValuePairs();
  }

  /** Replaces `profile` with a newer record of the same person. The fields of the form keep what they show, except for
   *  weight and height. These get the new values, unless the user has changed them, which `#showMeasures` checks. */
  rebind(record: PatientProfile | null): void {
    if (record?._id !== this.profile._id) return;
    const isUntouched = !super.hasUnsavedChanges();
    this.profile = record!;
    // After a save without a reply, weight and height stay as typed, because the user may have corrected them since.
    if (!this.unanswered) this.#showMeasures();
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

  /** Returns a telephone number for the form, with "+" before the country code. If `phone` is missing, the result
   *  contains only the default country code. */
  initPatientPhone(phone?: PatientPhone): PatientPhone {
    const code = phone ? `+${phone.code}` : this.services.profileService.getDefaultCountryCode();
    return { code, phoneNumber: phone?.phoneNumber ?? '' };
  }

  /** Returns the telephone number as the service stores it, without "+" before the country code. */
  preparedPhone({ code, phoneNumber } = this.patientPhone): PatientPhone {
    return { code: plainCodeOf(code), phoneNumber };
  }

  /** Sets the telephone code from an entry of the country list, such as "Bulgaria +359". */
  onSelectedCodeOptionChange(choice: string): void {
    this.patientPhone.code = codeOf(choice) || choice;
  }

  protected override fail(error: unknown): void {
    void this.services.dialogs.showMessage(error, undefined, { title: texts.notSaved, needsTitle: true });
  }

  /** Shows weight and height of a newer record. A value that the user has typed stays. */
  #showMeasures(): void {
    const { heightUnit, profile, weightHeightService, weightUnit } = this;
    const record = { ...profile, heightUnit, weightUnit };
    if (weightHeightService.preparedWeight() === this.opened.weight) {
      weightHeightService.initWeight(record);
      this.opened.weight = weightHeightService.preparedWeight();
    }
    if (weightHeightService.preparedHeight() === this.opened.height) {
      weightHeightService.initHeight(record);
      this.opened.height = weightHeightService.preparedHeight();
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
    else return !this.validateMeasures();
    return true;
  }
}
