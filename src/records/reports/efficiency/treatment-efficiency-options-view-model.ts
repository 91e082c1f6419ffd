import type { Services } from '../../../shell/services';
import { BACK, ViewModel } from '../../../toolkit';
import type { ConditionOption, TreatmentEfficiencyService } from './treatment-efficiency-service';

/** Form in which the user chooses the conditions that the report compares. The report changes only when they press
 *  "Done". */
export class TreatmentEfficiencyOptionsViewModel extends ViewModel<{ filter: object }> {
  readonly conditions: ConditionOption[];

  constructor(
    private readonly services: Pick<Services, 'navigation'>,
    private readonly efficiency: TreatmentEfficiencyService,
  ) {
    super();
    this.conditions = efficiency.conditionsOptions();
  }

  onDone(): void {
    this.efficiency.filters = this.conditions.flatMap(({ checked, conditionId }) => (checked ? [conditionId] : []));
    this.trigger('filter', {});
    this.onCancel();
  }

  onCancel(): void {
    this.services.navigation.navigate(BACK);
  }
}
