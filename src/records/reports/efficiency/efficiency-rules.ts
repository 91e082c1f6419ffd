import { formatDate, formatNumber, parseDate, scheduledDatesHelper, texts } from '../../../localization';
import type { TreatmentEfficiencyRow } from '../../model/history';

/** The rows of one condition, in the service's order. */
export type ConditionRows = readonly [TreatmentEfficiencyRow, ...TreatmentEfficiencyRow[]];

export interface ConditionEntry {
  allTreatments: ConditionRows;
  /** the names shown of them, and how many more there are */
  treatments: string[];
  /** their average */
  efficiency: number;
  condition: string;
  conditionId: string;
  /** its place, from 1 */
  index: number;
}

/** What scores nothing, and what scores everything. */
const [WORST, BEST] = [-22, 29];
const FULL = 5;

/** Each word with a capital first, from its first Latin letter or digit on. */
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

/** The best first. `filter` names the conditions that are wanted; all when it is empty. */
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

/** Since when, and until when. */
export function conditionPeriod({ dateCompleted, dateStarted, isActive }: TreatmentEfficiencyRow): string {
  const day = (date?: string) => {
    const parsed = parseDate(date);
    return parsed ? formatDate(parsed, scheduledDatesHelper.FORMAT4) : '';
  };
  const end = isActive ? texts.today : day(dateCompleted);
  return `${isActive ? texts.active : texts.past} ${texts.condition} (${day(dateStarted)} -  ${end})`;
}

/** Of five. What is beyond the usual range stays so. */
export const scoreText = (efficiency: number): string =>
  formatNumber(((efficiency - WORST) / (BEST - WORST)) * FULL, 2, 2);

/** What helped the symptoms it was taken for has a direct score. */
export const scoresOf = ({ efficiency, isDirect }: TreatmentEfficiencyRow): { direct: string; indirect: string } =>
  isDirect
    ? { direct: `${scoreText(efficiency)} / ${formatNumber(FULL, 1, 1)}`, indirect: texts.notAvailable }
    : { direct: texts.notAvailable, indirect: scoreText(efficiency) };
