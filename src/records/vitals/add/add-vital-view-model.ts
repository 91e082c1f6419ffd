import { markRaw } from 'vue';
import { calendar, formatDate, scheduledDatesHelper, texts } from '../../../localization';
import { CORRECTION_TIME, lastChange, type PatientProfile, valueConverter } from '../../../profile';
import { readNumber } from '../../../shell/forms/read-number';
import { type RecordForm, saveAndLeave } from '../../../shell/forms/record-form';
import { type FormServices, ScreenForm } from '../../../shell/forms/screen-form';
import { writeNumber } from '../../../shell/forms/write-number';
import { asOffline } from '../../../shell/requests/request-error';
import { serviceNow } from '../../../shell/requests/service-clock';
import type { Vital, VitalName } from '../model/vital';
import { unitOf } from '../model/vitals';
import { overwriteQuestion } from '../rules/overwrite-question';
import type { ValidatorBase } from '../validators/validator-base';
import { validators } from '../validators/validators';

interface NewReading {
  /** in the unit in which the record stores it */
  reading: unknown;
}

/** Form for a new reading of a vital sign. The typed value is always in the unit beside it. */
export class AddVitalViewModel extends ScreenForm<'profileService'> implements RecordForm<NewReading, PatientProfile> {
  readonly vital: Vital;
  /** typed texts: one, or two for systolic and diastolic blood pressure */
  entries: string[];
  unit: 0 | 1;
  opened: NewReading = { reading: null };
  /** `reading` gets the stored reading that would be replaced. It returns an empty text if the form needn't ask the user
   *  first. Otherwise it returns a text that identifies the stored reading; the user never sees this text. After the
   *  user has agreed, the form calls `reading` again. If the text has changed, another reading was stored in the
   *  meantime, so the form asks again. */
  readonly words = { reading: (reading: unknown) => (this.replacingQuestion ? JSON.stringify(reading) : '') };
  /** health record that gets the reading, even if the user switches to another family member */
  #record: PatientProfile;
  /** Time of the press on "Add". If the service's reply was lost and the user presses again, the time of the first
   *  press stays. So `entriesOf` still finds the reading if the first press has stored it, and it isn't stored
   *  twice. */
  #time = 0;

  /** Returns the view model class of the form for a vital sign. In an edition with scripts, this function is replaced,
   *  so that a script can use a class of its own for a single vital sign. */
  static classOf = (_name: VitalName): typeof AddVitalViewModel => AddVitalViewModel;

  constructor(
    services: FormServices<'profileService'>,
    vital: Vital,
    readonly canChooseUnit: boolean,
  ) {
    super(services);
    this.#record = services.profileService.current ?? {};
    this.vital = markRaw(vital);
    this.entries = vital.parts.map(() => '');
    this.unit = unitOf(vital, this.#record);
    this.keepEntries();
  }

  /** Returns the present date, because a reading has the date on which it is saved. The form may have been open since
   *  yesterday. */
  get date(): string {
    return formatDate(calendar.minute, scheduledDatesHelper.FORMAT3);
  }

  get time(): string {
    return scheduledDatesHelper.formatTime(calendar.minute);
  }

  /** Returns the unit that is shown beside the typed value and in error texts. */
  get unitName(): string {
    return this.vital.units[this.unit] || 'mmHg';
  }

  /** Returns the typed texts, which the patient would lose by leaving the form. If there are any, the form asks before
   *  it closes. The unit isn't part of them, because it is saved as soon as it is chosen. */
  protected override get formEntries(): unknown {
    return this.entries.some(Boolean) && this.entries;
  }

  /** Returns the typed number, or an unreadable text as it was typed. For blood pressure, returns both numbers without
   *  decimals, and NaN for an unreadable one. */
  getValue(): unknown {
    const { entries, vital } = this;
    const [first, second] = entries.map((text) => readNumber(text) ?? text);
    if (vital.name !== 'bloodPressure') return first;
    const whole = (value: unknown) => (typeof value === 'number' ? Math.trunc(value) : Number.NaN);
    return { systolic: whole(first), diastolic: whole(second) };
  }

  get entered(): NewReading {
    const { field, unitField } = this.vital;
    const record = { [field]: this.getValue(), ...(unitField && { [unitField]: this.unit }) };
    return { reading: valueConverter.getValue(field, record) };
  }

  /** Returns the stored reading that the new one would replace, or null if the last reading is too old to be replaced.
   *  The form compares the new reading with this result, and sends it only if they differ. */
  entriesOf(record: PatientProfile): NewReading {
    const { field } = this.vital;
    const isNew = Number(lastChange(record, field)) > this.#time - CORRECTION_TIME;
    // The patient can measure the same value twice, and the second reading must be sent as well. So `reading` is normally
    // `{ before: … }`, which never equals a typed value. But if the reply to the last attempt was lost, the typed value
    // may already be stored. Then `reading` is the stored value itself, so that the same reading isn't sent twice.
    const reading = this.unanswered ? record[field] : { before: record[field] };
    return { reading: isNew ? reading : null };
  }

  get replacingQuestion() {
    const last = lastChange(this.#record, this.vital.field);
    const message = overwriteQuestion(last ? new Date(last) : null);
    return message ? { message, confirmButtons: texts.overwriteVital_confirmButtons } : undefined;
  }

  async onVitalAddedTapped(): Promise<void> {
    if (this.loading || this.#isWrong(this.getValue())) return;
    if (!this.unanswered) this.#time = serviceNow();
    await this.submit(() => saveAndLeave(this, this.services));
  }

  async readStored(): Promise<PatientProfile> {
    const { profileService } = this.services;
    const reading = profileService.readStoredProfile(this.#record);
    this.#record = await reading.catch((error) => Promise.reject(asOffline(error)));
    // Updates all screens, because the record may contain new readings from another device.
    profileService.updateProfileObject(this.#record);
    return this.#record;
  }

  saveChanges({ reading }: Partial<NewReading>): Promise<void> {
    return this.addVitalValue(this.vital.shown(reading as number, this.#record));
  }

  /** Saves `value`, which must be in the unit that the patient has chosen for this vital sign. `#record` contains this
   *  choice. It may differ from the form's `unit`, for example if the patient has just changed it on another device. */
  addVitalValue(value: unknown): Promise<void> {
    return this.services.profileService.updateProfile(this.vital.field, value, true, this.#record);
  }

  /** Changes the unit and converts the typed value. If the unit can't be stored, both are changed back. */
  async selectUnit(unit: 0 | 1): Promise<void> {
    const { unitField } = this.vital;
    if (!unitField || unit === this.unit) return;
    await this.submit(async () => {
      const { entries: typed, unit: before } = this;
      const converted = this.#show(unit);
      try {
        await this.services.profileService.updateProfile(unitField, unit, false, this.#record);
      } catch (error) {
        if (this.entries[0] === converted) Object.assign(this, { entries: typed, unit: before });
        else this.#show(before);
        throw error;
      }
    });
  }

  #show(unit: 0 | 1): string {
    const typed = readNumber(this.entries[0]!);
    const converted = typed ? writeNumber(this.vital.convert![unit](typed)) : this.entries[0]!;
    Object.assign(this, { entries: [converted], unit });
    return converted;
  }

  /** Returns whether a value is invalid. If it is, shows the reason beside the field. */
  #isWrong(value: unknown): boolean {
    const validator: ValidatorBase = new validators[`${this.vital.field}Validator`]();
    Object.assign(validator, { unit: this.unit, unitName: this.unitName });
    if (validator.validate(value)) return false;
    this.refuse(`entries.${validator.wrongPart}`, validator.getValidationError());
    return true;
  }
}
