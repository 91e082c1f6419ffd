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

/** More about what was just named: how bad it is, and since when. */
export class ConditionDetailsViewModel extends ViewModel<DetailsEvents> {
  /** It is being stored. */
  loading = false;
  severity: Severity = COMMON_SEVERITY;
  startDate: Date = calendar.now();

  constructor(
    /** what the screen is about: a new condition or a new symptom */
    readonly kind: 'condition' | 'symptom',
    public name: string,
  ) {
    super();
  }

  /** More than the name was entered. */
  get isFilled(): boolean {
    return this.severity !== COMMON_SEVERITY || !scheduledDatesHelper.isToday(this.startDate);
  }

  get getNameText(): string {
    return this.name || texts.unknownCondition;
  }

  setStartDate(date: Date | null): void {
    this.startDate = notLater(date);
  }

  /** Today means now: what began this morning is no longer to come. */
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
