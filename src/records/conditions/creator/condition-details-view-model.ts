import { calendar, scheduledDatesHelper, texts } from '../../../localization';
import { ViewModel } from '../../../toolkit';
import { notLater } from '../../core/entity-module';
import type { Severity } from '../../model/severity';

interface DetailsEvents {
  cancel: object;
  selectName: object;
  doneDetails: object;
}

const COMMON_SEVERITY = 3;

/** Step of the form for a new condition or symptom, in which the patient enters its severity and its start. */
export class ConditionDetailsViewModel extends ViewModel<DetailsEvents> {
  /** true while the new condition or symptom is being saved */
  loading = false;
  severity: Severity = COMMON_SEVERITY;
  startDate: Date = calendar.now();

  constructor(
    readonly kind: 'condition' | 'symptom',
    public name: string,
  ) {
    super();
  }

  /** Returns whether the patient has changed the severity or the start date. */
  get isFilled(): boolean {
    return this.severity !== COMMON_SEVERITY || !scheduledDatesHelper.isToday(this.startDate);
  }

  get getNameText(): string {
    return this.name || texts.unknownCondition;
  }

  setStartDate(date: Date | null): void {
    this.startDate = notLater(date);
  }

  /** Returns the start date as the service stores it. If it is today, returns the present time. */
  getStartDate(): string {
    const date = scheduledDatesHelper.isToday(this.startDate) ? calendar.now() : this.startDate;
    return date.toISOString();
  }

  onCancel(): void {
    this.trigger('cancel', {});
  }

  onDone(): void {
    this.trigger('doneDetails', {});
  }

  selectName(): void {
    this.trigger('selectName', {});
  }
}
