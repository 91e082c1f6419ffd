import { computed, markRaw } from 'vue';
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
  hasMore = false;
  isLoadingMore = false;
  readonly #history: ConditionHistoryService;
  readonly #days = computed(() => historyDays(this.actions));
  /** replaced with each page */
  actions: readonly HistoryAction[] = [];
  /** It was opened for one condition, and stays with it. */
  #isPreselected = false;

  constructor(
    protected override readonly services: Pick<
      Services,
      'appState' | 'cacheService' | 'dialogs' | 'navigation' | 'server' | 'site' | 'user' | 'viewService'
    >,
  ) {
    super(services);
    this.#history = new ConditionHistoryService(services);
    // What can't be read stays as it is.
    this.track(() => services.appState.bind('running', () => void this.#readAnew().catch(() => {})));
  }

  /** Yesterday is another day after midnight. */
  get days(): HistoryDay[] {
    return this.#days.value;
  }

  get conditionPeriod(): string {
    return this.condition ? this.#history.getConditionPeriod(this.condition) : '';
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
    this.actions = markRaw([]);
    this.condition = condition;
    this.hasMore = false;
    await this.#readPage();
  }

  /** Another device may have added something. The list stays as long as it was. */
  async #readAnew(): Promise<void> {
    const history = this.#history;
    const { actions } = this;
    if (!history.selectedCondition) return;
    const count = history.skip + history.pageSize;
    const read = await history.fetchActions({ skip: 0, limit: count });
    if (actions !== this.actions || this.isLoadingMore) return;
    this.actions = markRaw(read);
    this.hasMore = read.length === count;
  }

  async #readPage(): Promise<void> {
    const { actions } = this;
    const page = await this.#history.fetchActions();
    // Other options may hold by now.
    if (!page.length || actions !== this.actions) return;
    this.actions = markRaw([...actions, ...page]);
    this.hasMore = page.length === this.#history.pageSize;
  }
}
