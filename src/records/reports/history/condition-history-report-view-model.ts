import { computed, markRaw } from 'vue';
import type { Services } from '../../../shell/services';
import type { Condition } from '../../model/condition';
import type { HistoryAction } from '../../model/history';
import { ReportViewModel } from '../frame/report-view-model';
import { historyOptionsView, historyView } from '../views';
import { ConditionHistoryOptionsViewModel } from './condition-history-options-view-model';
import { ConditionHistoryService, type ListedCondition, named } from './condition-history-service';
import { type HistoryDay, historyDays } from './history-days';

/** Report with the events of one condition, grouped by day. */
export class ConditionHistoryReportViewModel extends ReportViewModel<Condition> {
  condition?: ListedCondition = undefined;
  hasMore = false;
  isLoadingMore = false;
  readonly #history: ConditionHistoryService;
  readonly #days = computed(() => historyDays(this.actions));
  /** events that were loaded so far; a new list after each read */
  actions: readonly HistoryAction[] = [];
  /** whether the report was opened for one condition, so that no other can be chosen */
  #isPreselected = false;

  constructor(
    protected override readonly services: Pick<
      Services,
      'appState' | 'cacheService' | 'dialogs' | 'navigation' | 'server' | 'site' | 'user' | 'viewService'
    >,
  ) {
    super(services);
    this.#history = new ConditionHistoryService(services);
    // Reads the events again when the user returns to the application. If that fails, the report keeps the events that
    // it shows, and the user sees no error.
    this.track(() => services.appState.bind('running', () => void this.#readAnew().catch(() => {})));
  }

  /** Returns the events grouped by day. Computed again after midnight, because "today" becomes "yesterday". */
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

  /** Loads the next page of events and adds it below the others. */
  showMore(): void {
    if (this.isLoadingMore) return;
    this.isLoadingMore = true;
    // Skips the events that are already loaded. If `skip` grew by the page size at each press instead, a failed attempt
    // would leave out events.
    this.#history.skip = this.actions.length;
    const reading = this.#readPage().finally(() => {
      this.isLoadingMore = false;
    });
    this.readAgain(historyView.elementId, reading, 'linear');
  }

  /** Reads the first page of events. */
  async #start(): Promise<void> {
    const history = this.#history;
    const { selectedActions, selectedCondition } = history;
    history.skip = 0;
    this.hasMore = false;
    // The old events stay visible meanwhile, because an empty report would say that nothing has happened.
    const page = await history.fetchActions();
    // If the options were changed meanwhile, another read has started, and this result is outdated.
    if (selectedActions !== history.selectedActions) return;
    this.condition = selectedCondition;
    this.actions = markRaw(page);
    this.hasMore = page.length === history.pageSize;
  }

  /** Reads all shown events again, because another device may have added some. */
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
    // If the list was replaced meanwhile, for example because the options were changed, this page doesn't belong to it.
    if (actions !== this.actions) return;
    this.actions = markRaw([...actions, ...page]);
    this.hasMore = page.length === this.#history.pageSize;
  }
}
