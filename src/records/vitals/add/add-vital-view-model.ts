import { markRaw } from 'vue';
import { calendar, formatDate, parseDate, scheduledDatesHelper, texts } from '../../../localization';
import type { PatientProfile } from '../../../profile';
import { readNumber } from '../../../shell/forms/read-number';
import { ScreenForm } from '../../../shell/forms/screen-form';
import { writeNumber } from '../../../shell/forms/write-number';
import { offlineError } from '../../../shell/requests/request-error';
import type { Services } from '../../../shell/services';
import type { Vital, VitalName } from '../model/vital';
import { unitOf } from '../model/vitals';
import { overwriteQuestion } from '../rules/overwrite-question';
import { historyOf } from '../rules/readings';
import type { ValidatorBase } from '../validators/validator-base';
import { validators } from '../validators/validators';

/** Takes a new reading of one vital sign. What was typed always stands in the unit beside it. */
export class AddVitalViewModel extends ScreenForm {
  readonly vital: Vital;
  /** as typed: one, or the systolic and the diastolic */
  entries: string[];
  unit: 0 | 1;
  readonly #personId: string | null;

  /** Editions may change one sign alone. */
  static classOf = (_name: VitalName): typeof AddVitalViewModel => AddVitalViewModel;

  constructor(
    services: Services,
    vital: Vital,
    readonly canChooseUnit: boolean,
  ) {
    super(services);
    const { activeProfileService } = services;
    this.vital = markRaw(vital);
    this.entries = vital.parts.map(() => '');
    this.unit = unitOf(vital, this.#record);
    this.#personId = activeProfileService.getId();
    this.keepEntries();
  }

  /** A reading counts from when it is saved, and the form may have been open since yesterday. */
  get date(): string {
    return formatDate(calendar.minute, scheduledDatesHelper.FORMAT3);
  }

  get time(): string {
    return scheduledDatesHelper.formatTime(calendar.minute);
  }

  /** What stands beside the entry, and in the words that refuse it. */
  get unitName(): string {
    return this.vital.units[this.unit] || 'mmHg';
  }

  /** The unit is stored as soon as it is chosen. */
  protected override get formEntries(): unknown {
    return this.entries.some(Boolean) && this.entries;
  }

  /** Numbers; what isn't one stays as it was typed. */
  getValue(): unknown {
    const { entries, vital } = this;
    const [first, second] = entries.map((text) => readNumber(text) ?? text);
    if (vital.name !== 'bloodPressure') return first;
    const whole = (value: unknown) => (typeof value === 'number' ? Math.trunc(value) : Number.NaN);
    return { systolic: whole(first), diastolic: whole(second) };
  }

  async onVitalAddedTapped(): Promise<void> {
    const value = this.getValue();
    if (this.loading || this.#isWrong(value)) return;
    await this.submit(async () => {
      // Another device may have added one a minute ago.
      await this.services.profileService.getProfileFromServer();
      const last = historyOf(this.vital, this.#record).at(-1);
      const question = overwriteQuestion(parseDate(last?.dateChanged));
      const options = { message: question!, confirmButtons: texts.overwriteVital_confirmButtons };
      if (question && !(await this.services.dialogs.showConfirmWithOptions(options))) return undefined;
      return async () => {
        await this.addVitalValue(value);
        this.services.loadingTool.tellSaved();
        return () => this.services.viewService.leave(this);
      };
    });
  }

  async addVitalValue(value: unknown): Promise<void> {
    const { activeProfileService, loadingTool, profileService } = this.services;
    // Somebody else is shown by now.
    if (activeProfileService.getId() !== this.#personId) throw offlineError();
    const { convert, field } = this.vital;
    // Another device may have changed the unit of the record.
    const unit = unitOf(this.vital, this.#record);
    const entered = convert && unit !== this.unit ? convert[unit](Number(value)) : value;
    await loadingTool.guardSlowSave(profileService.updateProfile(field, entered, true));
  }

  /** What was typed goes along into the other unit, and comes back when that can't be stored. */
  async selectUnit(unit: 0 | 1): Promise<void> {
    const { unitField } = this.vital;
    if (!unitField || unit === this.unit) return;
    await this.submit(async () => {
      const { entries: typed, unit: before } = this;
      const converted = this.#show(unit);
      try {
        await this.services.profileService.updateProfile(unitField, unit);
      } catch (error) {
        if (this.entries[0] === converted) Object.assign(this, { entries: typed, unit: before });
        else this.#show(before);
        throw error;
      }
    });
  }

  get #record(): PatientProfile {
    return this.services.profileService.current ?? {};
  }

  #show(unit: 0 | 1): string {
    const typed = readNumber(this.entries[0]!);
    const converted = typed ? writeNumber(this.vital.convert![unit](typed)) : this.entries[0]!;
    Object.assign(this, { entries: [converted], unit });
    return converted;
  }

  /** Says beside the entry what is wrong with it. */
  #isWrong(value: unknown): boolean {
    const validator: ValidatorBase = new validators[`${this.vital.field}Validator`]();
    Object.assign(validator, { unit: this.unit, unitName: this.unitName });
    if (validator.validate(value)) return false;
    this.refuse(`entries.${validator.wrongPart}`, validator.getValidationError());
    return true;
  }
}
