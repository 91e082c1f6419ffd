import { defineAsyncComponent } from 'vue';

export type { Summary as MedicalSummary } from './conditions/info/medical-information';
export { shownChildren } from './core/shown-children';
export type { Condition, ConditionNote, Symptom } from './model/condition';
export type { HistoryAction, TreatmentEfficiencyRow, VitalArchiveEntry } from './model/history';
export type { ChangeHistory, Severity } from './model/severity';
export type {
  NoRecurrence,
  Treatment,
  TreatmentItem,
  TreatmentPastTime,
  TreatmentRecurrence,
} from './model/treatment';
export type { VitalName } from './vitals/model/vital';
export type { Latest as LatestVital } from './vitals/rules/latest';
export { latestVitals } from './vitals/rules/latest-vitals';

/** Component that shows texts about an illness. The texts come from a public service. */
export const MedicalSummaries = defineAsyncComponent(() => import('./conditions/info/MedicalSummaries.vue'));
