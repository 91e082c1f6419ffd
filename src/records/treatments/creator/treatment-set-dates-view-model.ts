import type { Services } from '../../../shell/services';
import type { TreatmentItem } from '../../model/treatment';
import { TreatmentDatesViewModel } from './treatment-dates-view-model';

interface Steps {
  done(form: TreatmentSetDatesViewModel): unknown;
  setRepeat(form: TreatmentDatesViewModel): void;
}

/** Only when it is taken. */
export class TreatmentSetDatesViewModel extends TreatmentDatesViewModel {
  constructor(
    services: Pick<Services, 'dialogs' | 'navigation'>,
    item: TreatmentItem,
    private readonly steps: Steps,
  ) {
    super(services, item);
    this.remember();
  }

  setRepeat(): void {
    this.steps.setRepeat(this);
  }

  onDone(): void {
    void this.submit(() => this.steps.done(this));
  }
}
