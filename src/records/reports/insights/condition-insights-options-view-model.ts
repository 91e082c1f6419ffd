import type { Services } from '../../../shell/services';
import { BACK, ViewModel } from '../../../toolkit';
import type { ConditionHistoryService, ListedCondition } from '../history/condition-history-service';
import type { ConditionInsightsService } from './condition-insights-service';

/** Form in which the user chooses the condition that the charts are about. The charts change only when the user presses
 *  "Done". */
export class ConditionInsightsOptionsViewModel extends ViewModel<{ filter: object }> {
  conditionId: string;

  constructor(
    private readonly services: Pick<Services, 'navigation'>,
    private readonly history: ConditionHistoryService,
    private readonly insights: ConditionInsightsService,
  ) {
    super();
    this.conditionId = insights.currentCondition!._id;
  }

  get conditions(): ListedCondition[] {
    return this.history.conditions;
  }

  get description(): string {
    return this.history.getConditionDescription(this.#condition);
  }

  async onDone(): Promise<void> {
    this.insights.currentCondition = this.#condition;
    // Waits until this form is closed, because the report shows an error only while it is the visible view.
    await this.services.navigation.goBackAndWait(1);
    this.trigger('filter', {});
  }

  onCancel(): void {
    this.services.navigation.navigate(BACK);
  }

  get #condition(): ListedCondition {
    return this.conditions.find(({ _id }) => _id === this.conditionId)!;
  }
}
