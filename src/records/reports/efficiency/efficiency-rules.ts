import { formatDate, formatNumber, parseDate, scheduledDatesHelper, texts } from '../../../localization';
import type { TreatmentEfficiencyRow } from '../../model/history';

/** Treatments of one condition, in the order in which the service returns them. */
export type ConditionRows = readonly [TreatmentEfficiencyRow, ...TreatmentEfficiencyRow[]];

export interface ConditionEntry {
  allTreatments: ConditionRows;
  /** names of the first treatments; if there are more, a text such as "+ 2 more" follows */
  treatments: string[];
  /** average efficiency of the treatments */
  efficiency: number;
  condition: string;
  conditionId: string;
  /** place in the ranking, from 1 */
  index: number;
}

/** Efficiencies that give a score of 0 and a score of `FULL`. */
const [WORST, BEST] = [-22, 29];
const FULL = 5;

/** Works only for words that begin with a letter from A to Z: "übelkeit" becomes "üBelkeit". */
export const capitalize = (text: string): string =>
  text.replace(/\w\S*/g, (word) => word[0]!.toUpperCase() + word.slice(1).toLowerCase());

export function groupByCondition(rows: readonly TreatmentEfficiencyRow[]): ConditionRows[] {
  const groups = new Map<string, [TreatmentEfficiencyRow, ...TreatmentEfficiencyRow[]]>();
  for (const row of rows) {
    const group = groups.get(row.conditionId);
    if (group) group.push(row);
    else groups.set(row.conditionId, [row]);
  }
  return [...groups.values()];
}

/** `filter`: ids of the conditions to include. If it is empty, all are included. */
export function rankConditions(
  groups: readonly ConditionRows[],
  shownNames: number,
  filter: readonly string[] = [],
): ConditionEntry[] {
  const entries = groups.map((rows) => {
    const names = rows.slice(0, shownNames).map(({ treatmentItemName }) => capitalize(treatmentItemName));
    const others = rows.length - names.length;
    return {
      allTreatments: rows,
      treatments: others ? [...names, `+ ${others} more`] : names,
      efficiency: rows.reduce((sum, { efficiency }) => sum + efficiency, 0) / rows.length,
      condition: rows[0].conditionName,
      conditionId: rows[0].conditionId,
    };
  });
  return entries
    .filter(({ conditionId }) => !filter.length || filter.includes(conditionId))
    .reverse()
    .sort((one, other) => other.efficiency - one.efficiency)
    .map((entry, place) => ({ ...entry, index: place + 1 }));
}

/** Returns a text that says whether a condition is active or past, and from when to when it lasted. */
export function conditionPeriod({ dateCompleted, dateStarted, isActive }: TreatmentEfficiencyRow): string {
  const day = (date?: string) => {
    const parsed = parseDate(date);
    return parsed ? formatDate(parsed, scheduledDatesHelper.FORMAT4) : '';
  };
  const end = isActive ? texts.today : day(dateCompleted);
  return `${isActive ? texts.active : texts.past} ${texts.condition} (${day(dateStarted)} -  ${end})`;
}

/** Converts an efficiency to the text of a score, normally from 0 to 5. An unusually low or high efficiency gives a
 *  score outside this range. */
export const scoreText = (efficiency: number): string =>
  formatNumber(((efficiency - WORST) / (BEST - WORST)) * FULL, 2, 2);

/** The score is direct if it measures the treated symptoms, and indirect if it measures the whole illness. */
export const scoresOf = ({ efficiency, isDirect }: TreatmentEfficiencyRow): { direct: string; indirect: string } =>
  isDirect
    ? { direct: `${scoreText(efficiency)} / ${formatNumber(FULL, 1, 1)}`, indirect: texts.notAvailable }
    : { direct: texts.notAvailable, indirect: scoreText(efficiency) };
