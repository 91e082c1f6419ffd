import type { Services } from '../../../shell/services';
import type { Condition } from '../../model/condition';
import type { HistoryAction } from '../../model/history';
import { ReportViewModel } from '../frame/report-view-model';
import { historyOptionsView, historyView } from '../views';
import { ConditionHistoryOptionsViewModel } from './condition-history-options-view-model';
import { ConditionHistoryService, type ListedCondition, named } from './condition-history-service';
import { type HistoryDay, historyDays } from './history-days';

/** What happened to one condition, day by day. */
export class ConditionHistoryReportViewModel extends ReportViewModel<Condition> {
  condition?: ListedCondition = undefined;
  conditionPeriod = '';
  days: HistoryDay[] = [];
  hasMore = false;
  isLoadingMore = false;
  readonly #history: ConditionHistoryService;
  #actions: HistoryAction[] = [];
  /** It was opened for one condition, and stays with it. */
  #isPreselected = false;

  constructor(
    protected override readonly services: Pick<
      Services,
      'cacheService' | 'dialogs' | 'navigation' | 'server' | 'site' | 'viewService'
    >,
  ) {
    super(services);
    this.#history = new ConditionHistoryService(services);
  }

  protected async read(condition?: Condition): Promise<void> {
    const history = this.#history;
    this.#isPreselected = Boolean(condition);
    if (!condition) await history.fetchConditions();
    history.selectedCondition = condition ? named(condition) : history.latestCondition();
    this.optionsVisible = Boolean(history.selectedCondition);
    this.reportAvailable = this.optionsVisible;
    if (history.selectedCondition) await this.#start(history.selectedCondition);
  }

  override onOptionsClick(): void {
    const history = this.#history;
    const options = new ConditionHistoryOptionsViewModel(this.services, history, this.#isPreselected);
    options.bind('filter', () => this.readAgain(historyView.elementId, this.#start(history.selectedCondition!)));
    this.services.viewService.navigateToView(historyOptionsView, options);
  }

  /** The next page, below what is there. */
  showMore(): void {
    if (this.isLoadingMore) return;
    this.isLoadingMore = true;
    this.#history.loadMore();
    const reading = this.#readPage().finally(() => {
      this.isLoadingMore = false;
    });
    this.readAgain(historyView.elementId, reading, 'linear');
  }

  /** From the first event on, as the options say now. */
  async #start(condition: ListedCondition): Promise<void> {
    this.#history.skip = 0;
    this.#actions = [];
    this.condition = condition;
    this.conditionPeriod = this.#history.getConditionPeriod(condition);
    this.days = [];
    this.hasMore = false;
    await this.#readPage();
  }

  async #readPage(): Promise<void> {
    const actions = this.#actions;
    const page = await this.#history.fetchActions();
    // Other options may hold by now.
    if (!page.length || actions !== this.#actions) return;
    actions.push(...page);
    this.days = historyDays(actions);
    this.hasMore = page.length === this.#history.pageSize;
  }
}
