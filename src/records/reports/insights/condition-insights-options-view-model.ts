import type { Services } from '../../../shell/services';
import { BACK, ViewModel } from '../../../toolkit';
import type { ConditionHistoryService, ListedCondition } from '../history/condition-history-service';
import type { ConditionInsightsService } from './condition-insights-service';

/** Which condition the charts are about. It counts with "Done". */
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
    // Beneath the options nobody would be told that it can't be read.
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
