import { TreatmentDatesViewModel } from './treatment-dates-view-model';

/** Only when it is taken. */
export class TreatmentSetDatesViewModel extends TreatmentDatesViewModel {
  constructor(...parts: ConstructorParameters<typeof TreatmentDatesViewModel>) {
    super(...parts);
    this.remember();
  }
}
