import { calendar, parseDate, scheduledDatesHelper, texts } from '../../../localization';
import type { Services } from '../../../shell/services';
import { periodText } from '../../core/date-texts';
import { notLater } from '../../core/entity-module';
import { endOf } from '../../core/shown-children';
import type { Symptom } from '../../model/condition';
import type { TreatmentItem } from '../../model/treatment';
import type { TreatmentChanges } from '../treatment-module';
import { type DateSteps, TreatmentDatesViewModel } from './treatment-dates-view-model';

interface Steps extends DateSteps {
  /** opens the search for another name */
  selectName(): void;
}

/** Form for a new item or a stored one: its name, type, symptoms and dates. */
export class TreatmentDetailsViewModel extends TreatmentDatesViewModel {
  type: TreatmentItem['type'];
  dateCreated: Date;
  /** ids of the symptoms for which the item is taken */
  symptoms: string[];
  shouldShowSymptoms = false;
  readonly title: string;

  constructor(
    services: Services,
    item: Partial<TreatmentItem>,
    readonly allSymptoms: readonly Symptom[],
    protected override readonly steps: Steps,
    /** Number of views that the back button closes. For a new item, these are two: the form and the search for a
     *  name. */
    readonly stepsBack = 1,
  ) {
    super(services, item, steps);
    this.type = item.type ?? 1;
    this.dateCreated = parseDate(item.dateCreated) ?? calendar.now();
    this.symptoms = (item.symptoms ?? []).map(({ symptomId }) => symptomId);
    this.title = item._id ? texts.editTreatmentTitle : texts.addTreatmentTitle;
    this.remember();
  }

  override get values(): TreatmentChanges {
    return {
      name: this.name.trim(),
      type: this.type,
      dateCreated: this.dateCreated.toISOString(),
      ...super.values,
      symptoms: this.getSymptoms(),
    };
  }

  /** Sets the date of the prescription. If that is today, the present time is stored. */
  setDateCreated(date: Date | null): void {
    if (date && scheduledDatesHelper.areDatesInSameDay(date, this.dateCreated)) return;
    const day = notLater(date);
    this.dateCreated = scheduledDatesHelper.isToday(day) ? calendar.now() : day;
  }

  getSymptoms(): TreatmentItem['symptoms'] {
    const nameOf = (id: string) => this.allSymptoms.find(({ _id }) => _id === id)?.name;
    return this.symptoms.map((symptomId) => ({ symptomId, symptomName: nameOf(symptomId) }));
  }

  periodOf(symptom: Symptom): string {
    return periodText(parseDate(symptom.dateCreated), symptom.isActive ? undefined : endOf(symptom));
  }

  toggleSymptoms(): void {
    this.shouldShowSymptoms = !this.shouldShowSymptoms;
  }

  selectName(): void {
    this.steps.selectName();
  }
}
