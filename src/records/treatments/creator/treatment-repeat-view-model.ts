import { texts } from '../../../localization';
import { ViewModel } from '../../../toolkit';
import type { TreatmentRecurrence } from '../../model/treatment';
import type { DateEntry, TreatmentDatesViewModel } from './treatment-dates-view-model';

/** View in which the patient changes the days and hours of a schedule. The form that has opened this view gets each
 *  change immediately. */
export class TreatmentRepeatViewModel extends ViewModel {
  constructor(private readonly dates: TreatmentDatesViewModel) {
    super();
  }

  get patternType(): TreatmentRecurrence['patternType'] {
    return this.dates.recurrence.patternType;
  }

  set patternType(type: TreatmentRecurrence['patternType']) {
    const { recurrence, startDate } = this.dates;
    recurrence.patternType = type;
    // Without any day the item would look planned, but the patient would never be reminded.
    if (type === 2 && !recurrence.weeklyDays.length) recurrence.weeklyDays = [startDate.getDay()];
  }

  get weeklyDays(): readonly number[] {
    return this.dates.recurrence.weeklyDays;
  }

  get weekDays(): { value: number; name: string }[] {
    return texts._weekDays.map((name, value) => ({ value, name }));
  }

  get recurrenceTimes(): readonly DateEntry[] {
    return this.dates.recurrenceTimes;
  }

  /** Returns whether a week day can be switched on or off. The last one has to stay on. */
  canToggle(day: number): boolean {
    return this.weeklyDays.length !== 1 || !this.weeklyDays.includes(day);
  }

  toggleDay(day: number): void {
    if (!this.canToggle(day)) return;
    const { recurrence } = this.dates;
    const { weeklyDays } = recurrence;
    const days = weeklyDays.includes(day) ? weeklyDays.filter((other) => other !== day) : [...weeklyDays, day];
    recurrence.weeklyDays = days.sort();
  }

  addScheduledTime(): void {
    const { recurrenceTimes } = this.dates;
    recurrenceTimes.push({ date: new Date(recurrenceTimes.at(-1)!.date), canDelete: true });
  }

  setScheduledTime(index: number, date: Date): void {
    this.dates.recurrenceTimes[index]!.date = date;
  }

  deleteScheduleTime(index: number): void {
    this.dates.recurrenceTimes.splice(index, 1);
  }
}
