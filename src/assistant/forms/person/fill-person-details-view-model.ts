/*
 * Collects and checks the personal details that precede a form's questions. `load` fills the
 * fields from stored progress or, failing that, from the profile. `onContinue` checks the date of
 * birth, then the required fields, then the agreement, and stops at the first problem. If nothing
 * is wrong, it stores the details and passes them on with the event `done`. A snapshot of the
 * entries, renewed at each filling and saving, tells whether there are unsaved changes.
 */
import { texts } from '../../../localization';
import type { ViewEntry } from '../../../shell/navigation/view-service';
import type { Services } from '../../../shell/services';
import type { StepEvents, StepViewModel } from '../../../shell/steps/wizard-step';
import { ViewModel } from '../../../toolkit';
import { birthDateProblem, type DateControlValue } from '../../../widgets/dates/chosen-day';
import type { PatientDetailsSettings } from '../../model/medical-form';
import type { MedicalFormContext } from '../form-context';
import type { MedicalFormSavingService } from '../medical-form-saving-service';
import {
  FIELD_GROUPS,
  fromKept,
  gendersOf,
  isMissing,
  labelsOf,
  type PersonalData,
  patientPropsOf,
  personalDataOf,
  toDate,
  toKept,
  toText,
  visibleFields,
} from './person-fields';
import { confirmationTextView } from './views';

type Needs = Pick<Services, 'dialogs' | 'profileService' | 'viewService'>;

/** First step of a form: personal details, filled in from the profile, and agreement to the specialist's terms. */
export class FillPersonDetailsViewModel extends ViewModel<StepEvents> implements StepViewModel<MedicalFormContext> {
  /**
   * While the user edits, the date of birth lives in `birthDate`; its text in `personalData` is
   * brought up to date in `onContinue`.
   */
  personalData: PersonalData = {};
  birthDate: DateControlValue | null = null;
  settings: PatientDetailsSettings = {};
  genderList: string[] = [];
  labels: Record<string, string> = {};
  confirmed = false;
  /** Fields that were missing or wrong when the user last tried to continue. */
  refused: string[] = [];
  #before = '';

  constructor(
    private readonly services: Needs,
    private readonly progress: MedicalFormSavingService,
  ) {
    super();
  }

  /** Names of the visible fields in their groups. The first and last name are always visible. */
  get groups(): string[][] {
    const visible = ['firstName', 'lastName', ...visibleFields(this.settings)];
    // Keeps the order of `FIELD_GROUPS` and drops groups in which no field is visible.
    return FIELD_GROUPS.map((group) => group.filter((name) => visible.includes(name))).filter(({ length }) => length);
  }

  get confirmCheckboxText(): string {
    // An empty result means that there is nothing to agree to, and `onContinue` then skips the
    // check of `confirmed`.
    return this.settings.confirmShort || this.settings.confirmationText || '';
  }

  get confirmOpenLinkText(): string {
    // The link needs a short text beside it; without one, the checkbox already shows the full
    // text.
    return (this.settings.confirmShort && this.settings.confirmLink) || '';
  }

  load(view: ViewEntry | undefined, { medicalFormData }: MedicalFormContext): void {
    this.settings = medicalFormData.patientDetails;
    this.genderList = gendersOf(this.settings);
    this.labels = labelsOf(this.settings);
    // Gives the fields their empty values before the view opens, since the profile may arrive
    // later.
    this.#show({});
    this.services.viewService.navigateToView(view!, this);
    const saved = this.progress.getPatientDetails();
    // Stored details win over the profile, which isn't read in that case, so corrections from an
    // earlier visit aren't replaced.
    if (saved) this.#show(fromKept(saved, this.settings));
    else this.services.viewService.showLoading(view!, this.#readProfile());
  }

  problemWith(name: string): string {
    // A field shows no problem until an attempt to continue has refused it. After that the text
    // follows the present value, so it disappears once the field is filled in correctly, even
    // though the name is still in `refused`.
    if (!this.refused.includes(name)) return '';
    const wrongDay = name === 'dateOfBirth' && birthDateProblem(this.birthDate ?? {});
    if (wrongDay) return wrongDay;
    return this.#isMissing(name) ? `${texts.medicalFormPleaseFill} ${this.labels[name]}` : '';
  }

  async onContinue(): Promise<void> {
    const { dialogs } = this.services;
    // Must precede the saving below, because `toKept` and `patientPropsOf` receive `personalData`
    // and not `birthDate`.
    this.personalData.dateOfBirth = this.birthDate?.dateObj ? toText(this.birthDate.dateObj) : '';
    // A wrong date ends the attempt without a dialog; `problemWith` supplies the text for the
    // field.
    if (birthDateProblem(this.birthDate ?? {})) {
      this.refused = ['dateOfBirth'];
      return;
    }
    // Without `requiredProps` no field is required here.
    const missing = (this.settings.requiredProps ?? []).filter((name) => this.#isMissing(name));
    if (missing.length) {
      await dialogs.showMessage(
        `${texts.medicalFormPleaseFill} ${missing.map((name) => this.labels[name]).join(', ')}`,
      );
      // `refused` is set after the message is closed, because setting it moves the focus to the first of these fields.
      this.refused = missing;
      return;
    }
    if (this.confirmCheckboxText && !this.settings.confirmNotRequired && !this.confirmed) {
      void dialogs.showMessage(texts.medicalFormConfirmation);
      return;
    }
    this.progress.savePatientDetails(toKept(this.personalData, this.settings));
    // What was just stored becomes the new snapshot, so leaving the step afterwards doesn't count
    // as losing changes.
    this.#before = this.#entries();
    // If the patient has agreed to a short text with a link to the terms, the full terms are stored with the form.
    const { confirmationText, confirmShort } = this.settings;
    // In the other cases this is undefined, and the result below then has no `agreedText` at all.
    const agreedText = this.confirmed && confirmShort ? confirmationText : undefined;
    const patientProps = patientPropsOf(this.personalData, this.settings);
    this.trigger('done', { result: { patientData: { patientProps, ...(agreedText && { agreedText }) } } });
  }

  onOpenConfirmationText(): void {
    this.services.viewService.navigateToView(confirmationTextView, { text: this.settings.confirmationText ?? '' });
  }

  hasUnsavedChanges(): boolean {
    return this.#entries() !== this.#before;
  }

  onNavigateBack(): void {
    this.trigger('view_closed', {});
  }

  #isMissing(name: string): boolean {
    // The date is looked up in the control's value, because the text in `personalData` can be out
    // of date between two attempts.
    return name === 'dateOfBirth' ? !this.birthDate?.dateObj : isMissing(name, this.personalData, this.genderList);
  }

  async #readProfile(): Promise<void> {
    const profile = await this.services.profileService.profile();
    this.#show(personalDataOf(profile ?? {}, this.settings));
  }

  #show(data: PersonalData): void {
    const empty = Object.fromEntries(FIELD_GROUPS.flat().map((name) => [name, '']));
    // Later parts override earlier ones: empty texts first, then the first gender on the list,
    // then the given data. With the genders "a" and "b" and no data, the gender is "a" and the
    // other fields are empty.
    this.personalData = { ...empty, gender: this.genderList[0]!, ...data };
    const date = toDate(data.dateOfBirth ?? '');
    // Without a date the control's value becomes empty as well. `getMonth` counts from 0, so March
    // gives 2 and is stored as 3.
    this.birthDate = date && {
      dateObj: { day: date.getDate(), month: date.getMonth() + 1, year: date.getFullYear() },
      validationError: false,
    };
    this.#before = this.#entries();
  }

  #entries(): string {
    // The text of the date is left out because `onContinue` rewrites it even when the attempt is
    // refused. The control's value represents the date instead, so the same date isn't taken for a
    // change.
    const { dateOfBirth: _, ...entries } = this.personalData;
    return JSON.stringify([entries, this.birthDate?.dateObj]);
  }
}
