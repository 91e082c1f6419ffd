import type { SectionModule } from '../../shell/navigation/module-service';
import type { Services } from '../../shell/services';
import type { Condition } from '../model/condition';
import type { Report } from './frame/report-view-model';
import { reportViews } from './report-views';
import {
  densityView,
  efficiencyOptionsView,
  efficiencyView,
  frequencyView,
  historyView,
  insightsView,
  reportPickerView,
} from './views';

declare module '../../shell/navigation/module-registry' {
  interface SectionModules {
    reports: ReportsModule;
  }
}

/** In the order of their numbers. */
const views = [
  ...[reportPickerView, densityView, frequencyView, efficiencyView, efficiencyOptionsView],
  ...[historyView, insightsView],
].map(({ elementId }) => elementId);

/** Opens the reports. It is there from the start, so it only knows the ways to them. */
export class ReportsModule implements SectionModule {
  /** Each report comes with its first use. */
  readonly features: string[] = [];
  /** the views that belong to the profile */
  readonly reportViews = views.slice(0, reportViews.conditionsHistory);

  constructor(private readonly services: Services) {}

  isReportView(viewId: string): boolean {
    return this.reportViews.includes(viewId);
  }

  /** Only the views of the profile can be reached like this. Answers the view's id. */
  navigateToView(number: number): string | undefined {
    const viewId = this.reportViews[number];
    if (viewId) this.services.navigation.navigate(viewId, 'slide:left');
    return viewId;
  }

  /** Of the latest condition where one is needed. */
  showReport(number: number): void {
    this.#open(number);
  }

  showConditionInsights(conditionId: string, optionsVisible = true): void {
    this.#open(reportViews.conditionInsights, conditionId, optionsVisible);
  }

  showHistoryReport(condition: Condition): void {
    this.#open(reportViews.conditionsHistory, condition);
  }

  /** The view shows the report once it has read what it needs. When that fails, the user reads why and is taken back. */
  navigateToReport<Argument>(
    viewId: string,
    viewModel: Report<Argument> | (() => Promise<Report<Argument>>),
    argument?: Argument,
  ): void {
    this.services.viewService.navigateToView(viewId, async () => {
      const report = typeof viewModel === 'function' ? await viewModel() : viewModel;
      await report.render(argument);
      return report;
    });
  }

  #open(number: number, argument?: unknown, optionsVisible?: boolean): void {
    const create = async () => (await import('./create-report')).createReport(this.services, number, optionsVisible);
    this.navigateToReport(views[number]!, create, argument);
  }
}
