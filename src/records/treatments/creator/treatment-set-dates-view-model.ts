import { TreatmentDatesViewModel } from './treatment-dates-view-model';

/** Form that changes only the dates of an item. */
export class TreatmentSetDatesViewModel extends TreatmentDatesViewModel {
  constructor(...parts: ConstructorParameters<typeof TreatmentDatesViewModel>) {
    super(...parts);
    this.remember();
  }
}
