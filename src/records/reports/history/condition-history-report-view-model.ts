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
    if (history.selectedCondition) await this.#start();
  }

  override onOptionsClick(): void {
    const history = this.#history;
    const options = new ConditionHistoryOptionsViewModel(this.services, history, this.#isPreselected);
    options.bind('filter', () => this.readAgain(historyView.elementId, this.#start()));
    this.services.viewService.navigateToView(historyOptionsView, options);
  }

  /** The next page, below what is there. */
  showMore(): void {
    if (this.isLoadingMore) return;
    this.isLoadingMore = true;
    // An earlier try may have failed beneath another view.
    this.#history.skip = this.actions.length;
    const reading = this.#readPage().finally(() => {
      this.isLoadingMore = false;
    });
    this.readAgain(historyView.elementId, reading, 'linear');
  }

  /** From the first event on, as the options say now. Until that is read the report stays: empty, it would say that nothing has
   *  happened. */
  async #start(): Promise<void> {
    const history = this.#history;
    const { selectedActions, selectedCondition } = history;
    history.skip = 0;
    this.hasMore = false;
    const page = await history.fetchActions();
    // Other options may hold by now.
    if (selectedActions !== history.selectedActions) return;
    this.condition = selectedCondition;
    this.actions = markRaw(page);
    this.hasMore = page.length === history.pageSize;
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
