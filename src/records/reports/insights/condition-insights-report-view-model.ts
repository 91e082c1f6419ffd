/*
 * Loads the conditions, picks one and shows its symptom and treatment charts. The history service
 * supplies the list and the descriptions, while the insights service builds the charts and
 * remembers which condition is current. The options form shares both services, so a choice made
 * there reaches this report through the insights service.
 */
import { markRaw } from 'vue';
import type { Services } from '../../../shell/services';
import { ReportViewModel } from '../frame/report-view-model';
import { ConditionHistoryService, type ListedCondition } from '../history/condition-history-service';
import { insightsOptionsView, insightsView } from '../views';
import { ConditionInsightsOptionsViewModel } from './condition-insights-options-view-model';
import { type ConditionCharts, ConditionInsightsService } from './condition-insights-service';

/** Report about one condition, with a chart of its symptoms and a chart of its treatments. */
export class ConditionInsightsReportViewModel extends ReportViewModel<string> {
  conditionName = '';
  conditionPeriod = '';
  shown: keyof ConditionCharts = 'symptoms';
  charts: ConditionCharts = {};
  readonly #history: ConditionHistoryService;
  readonly #insights: ConditionInsightsService;

  constructor(
    protected override readonly services: Pick<
      Services,
      'cacheService' | 'navigation' | 'server' | 'site' | 'user' | 'viewService'
    >,
    /** whether the patient can choose the condition */
    private readonly canChoose = true,
  ) {
    super(services);
    this.#history = new ConditionHistoryService(services);
    this.#insights = new ConditionInsightsService(services);
  }

  /**
   * Falls back to the condition updated last if the id is absent or unknown. Passing any id hides
   * the options, even when the fallback is used. Without conditions, the report is marked as
   * unavailable and no charts are requested.
   */
  protected async read(conditionId?: string): Promise<void> {
    const conditions = await this.#history.fetchConditions();
    const condition = conditions.find(({ _id }) => _id === conditionId) ?? this.#history.latestCondition();
    this.optionsVisible = this.canChoose && !conditionId && Boolean(condition);
    this.reportAvailable = Boolean(condition);
    if (condition) await this.#show(condition);
  }

  override onOptionsClick(): void {
    const insights = this.#insights;
    const options = new ConditionInsightsOptionsViewModel(this.services, this.#history, insights);
    // The form sets the current condition before it triggers this event, so the new choice is read
    // here.
    options.bind('filter', () => this.readAgain(insightsView.elementId, this.#show(insights.currentCondition!)));
    this.services.viewService.navigateToView(insightsOptionsView, options);
  }

  async #show(condition: ListedCondition): Promise<void> {
    // `init` sets the current condition before it first waits, so the comparison below is by
    // object identity with the latest request.
    const charts = await this.#insights.init(condition);
    // If another condition was chosen meanwhile, these charts are outdated.
    if (condition !== this.#insights.currentCondition) return;
    this.conditionName = condition.name;
    this.conditionPeriod = this.#history.getConditionDescription(condition);
    // Keeps Vue from making the chart data deeply reactive. The charts are replaced as a whole, so
    // assigning them is enough to update the view.
    this.charts = markRaw(charts);
  }
}
