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
