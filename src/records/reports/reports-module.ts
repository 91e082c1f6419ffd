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

/** Ids of the views, in the same order as the numbers in `reportViews`. So `views[reportViews.conditionsHistory]`, for
 *  example, is the id of `historyView`. */
const views = [
  ...[reportPickerView, densityView, frequencyView, efficiencyView, efficiencyOptionsView],
  ...[historyView, insightsView],
].map(({ elementId }) => elementId);

/** Opens the reports. This module is loaded at the start, so it imports the reports only when one is opened. */
export class ReportsModule implements SectionModule {
  /** Names of features that have to be loaded before the section opens. There are none, because the reports are loaded
   *  when one is opened. */
  readonly features: string[] = [];
  /** ids of the views that open only from the profile; the other reports also open from a condition */
  readonly reportViews = views.slice(0, reportViews.conditionsHistory);

  constructor(private readonly services: Services) {}

  isReportView(viewId: string): boolean {
    return this.reportViews.includes(viewId);
  }

  /** Opens the view with this number and returns its id, or undefined if the view isn't in `this.reportViews`. */
  navigateToView(number: number): string | undefined {
    const viewId = this.reportViews[number];
    if (viewId) this.services.navigation.navigate(viewId, 'slide:left');
    return viewId;
  }

  /** Opens a report by its number in `report-views.ts`. Some reports are about a single illness. As no illness is given
   *  here, they show the patient's latest one. */
  showReport(number: number): void {
    this.#open(number);
  }

  showConditionInsights(conditionId: string, optionsVisible = true): void {
    this.#open(reportViews.conditionInsights, conditionId, optionsVisible);
  }

  showHistoryReport(condition: Condition): void {
    this.#open(reportViews.conditionsHistory, condition);
  }

  /** Opens the view of a report as soon as the report's records were read. If that fails, the user sees the error and
   *  returns to the previous view. */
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
