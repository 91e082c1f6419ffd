/*
 * Turns the number of a report into a new view model, through a table from `reportViews` numbers
 * to classes. The caller gets the result as a `Report` and starts it with `render`.
 */
import type { Services } from '../../shell/services';
import { ConditionDensityReportViewModel } from './density/condition-density-report-view-model';
import { TreatmentEfficiencyReportViewModel } from './efficiency/treatment-efficiency-report-view-model';
import type { Report } from './frame/report-view-model';
import { SymptomFrequencyReportViewModel } from './frequency/symptom-frequency-report-view-model';
import { ConditionHistoryReportViewModel } from './history/condition-history-report-view-model';
import { ConditionInsightsReportViewModel } from './insights/condition-insights-report-view-model';
import { reportViews } from './report-views';

/**
 * `Report<never>` lets classes whose `render` takes different arguments share one table: the
 * history report accepts a condition, the density report nothing. A number without an entry gives
 * `undefined`, so `new` throws a TypeError.
 */
const reports: Record<number, new (services: Services, optionsVisible?: boolean) => Report<never>> = {
  [reportViews.conditionDensity]: ConditionDensityReportViewModel,
  [reportViews.symptomFrequency]: SymptomFrequencyReportViewModel,
  [reportViews.treatmentEfficiency]: TreatmentEfficiencyReportViewModel,
  [reportViews.conditionsHistory]: ConditionHistoryReportViewModel,
  [reportViews.conditionInsights]: ConditionInsightsReportViewModel,
};

/** Creates the view model of a report. The report needs a new one each time that it opens. */
export const createReport = (services: Services, number: number, optionsVisible?: boolean): Report =>
  new reports[number]!(services, optionsVisible) as Report;
