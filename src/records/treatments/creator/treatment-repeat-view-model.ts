import { texts } from '../../../localization';
import { ViewModel } from '../../../toolkit';
import type { TreatmentRecurrence } from '../../model/treatment';
import type { DateEntry, TreatmentDatesViewModel } from './treatment-dates-view-model';

/** On which days and at which hours. Each change counts in the form that has opened it. */
export class TreatmentRepeatViewModel extends ViewModel {
  constructor(private readonly dates: TreatmentDatesViewModel) {
    super();
  }

  get patternType(): TreatmentRecurrence['patternType'] {
    return this.dates.recurrence.patternType;
  }

  set patternType(type: TreatmentRecurrence['patternType']) {
    this.#change(({ recurrence }) => {
      recurrence.patternType = type;
    });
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

  toggleDay(day: number): void {
    this.#change(({ recurrence }) => {
      const { weeklyDays } = recurrence;
      const days = weeklyDays.includes(day) ? weeklyDays.filter((other) => other !== day) : [...weeklyDays, day];
      recurrence.weeklyDays = days.sort();
    });
  }

  addScheduledTime(): void {
    this.#change(({ recurrenceTimes }) => {
      recurrenceTimes.push({ date: new Date(recurrenceTimes.at(-1)!.date), canDelete: true });
    });
  }

  setScheduledTime(index: number, date: Date): void {
    this.#change(({ recurrenceTimes }) => {
      recurrenceTimes[index]!.date = date;
    });
  }

  deleteScheduleTime(index: number): void {
    this.#change(({ recurrenceTimes }) => recurrenceTimes.splice(index, 1));
  }

  #change(change: (dates: TreatmentDatesViewModel) => void): void {
    this.dates.changeHoursOrDays(() => change(this.dates));
  }
}
