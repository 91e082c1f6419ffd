/*
 * Defines the views of the reports and of their options and details. Each screen is behind an
 * `import()`, so its code is loaded when the view needs it, and `ReportsModule` can import these
 * definitions at the start at little cost. That module lists seven of them in the order of
 * `reportViews`.
 */
import { defineView, type ViewEntry } from '../../shell/navigation/view-service';

/** Defines a report's view. `viewId` must equal `elementId`, because clinics' scripts open reports by that text. */
const reportView = <Model extends object>(elementId: string, screen: ViewEntry<Model>['screen']): ViewEntry<Model> =>
  defineView({ viewId: elementId, elementId, screen, transition: 'slide:left' });

/**
 * Bound by `ReportingService`, which navigates to it by its number, 0.
 */
export const reportPickerView = {
  ...reportView('#tabstrip-profile-report-picker', () => import('./picker/ReportPickerScreen.vue')),
  hasTabStrip: true,
};
export const densityView = reportView(
  '#condition-density-report',
  () => import('./density/ConditionDensityScreen.vue'),
);
export const frequencyView = reportView(
  '#symptom-frequency-report',
  () => import('./frequency/SymptomFrequencyScreen.vue'),
);
export const efficiencyView = reportView(
  '#treatment-efficiency-report',
  () => import('./efficiency/TreatmentEfficiencyScreen.vue'),
);
export const efficiencyOptionsView = reportView(
  '#treatment-efficiency-report-options',
  () => import('./efficiency/EfficiencyOptionsScreen.vue'),
);
/**
 * Has no number in `reportViews`, so `showReport` can't open it. The same goes for the options of
 * the history and of the insights.
 */
export const efficiencyDetailsView = reportView(
  '#treatment-efficiency-report-details',
  () => import('./efficiency/EfficiencyDetailsScreen.vue'),
);
/**
 * From here on, `navigateToView` of `ReportsModule` returns undefined; this view opens through
 * `showReport` or `showHistoryReport`.
 */
export const historyView = reportView(
  '#conditions-history-report',
  () => import('./history/ConditionHistoryScreen.vue'),
);
export const historyOptionsView = reportView(
  '#conditions-history-report-options',
  () => import('./history/HistoryOptionsScreen.vue'),
);
export const insightsView = reportView(
  '#condition-insights-report',
  () => import('./insights/ConditionInsightsScreen.vue'),
);
export const insightsOptionsView = reportView(
  '#condition-insights-report-options',
  () => import('./insights/InsightsOptionsScreen.vue'),
);
