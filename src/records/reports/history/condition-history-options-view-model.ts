import { texts } from '../../../localization';
import type { Services } from '../../../shell/services';
import { BACK, ViewModel } from '../../../toolkit';
import type { ActionGroup } from './action-types';
import type { ConditionHistoryService, ListedCondition } from './condition-history-service';

/** Form for the options of the history report. The report changes only when the user presses "Done". */
export class ConditionHistoryOptionsViewModel extends ViewModel<{ filter: object }> {
  conditionId: string;
  sortOrder: 1 | -1;
  selectedActions: Record<ActionGroup, boolean>;

  constructor(
    private readonly services: Pick<Services, 'dialogs' | 'navigation'>,
    private readonly history: ConditionHistoryService,
    /** whether the report was opened for one condition, so that no other can be chosen */
    readonly isPreselected: boolean,
  ) {
    super();
    this.conditionId = history.selectedCondition!._id;
    this.sortOrder = history.sortOrder;
    this.selectedActions = { ...history.selectedActions };
  }

  get conditions(): ListedCondition[] {
    return this.isPreselected ? [this.history.selectedCondition!] : this.history.conditions;
  }

  get condition(): ListedCondition {
    return this.conditions.find(({ _id }) => _id === this.conditionId)!;
  }

  get description(): string {
    return this.history.getConditionDescription(this.condition);
  }

  async onDone(): Promise<void> {
    const { condition, history, selectedActions, sortOrder } = this;
    if (!Object.values(selectedActions).includes(true)) {
      void this.services.dialogs.showMessage(texts.selectOneAction);
      return;
    }
    Object.assign(history, { selectedCondition: condition, sortOrder, selectedActions: { ...selectedActions } });
    // Waits until this form is closed, because the report shows an error only while it is the visible view.
    await this.services.navigation.goBackAndWait(1);
    this.trigger('filter', {});
  }

  onCancel(): void {
    this.services.navigation.navigate(BACK);
  }
}
