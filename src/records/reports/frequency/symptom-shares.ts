import { getDecodedValue } from '../../../shell/helpers/character-references';
import type { Condition } from '../../model/condition';
import { wholeDays } from '../calendar-days';

export interface SymptomShare {
  name: string;
  /** days with this symptom, as a percentage of the sum of all symptoms' days */
  share: number;
}

const MAX_NAME = 55;
const MAX_BARS = 10;

const shortened = (name: string) => (name.length > MAX_NAME ? `${name.slice(0, MAX_NAME)}...` : name);

const toHundredths = (value: number) => Math.round(value * 100) / 100;

type Ill = Pick<Condition, 'dateCompleted' | 'isActive' | 'symptoms'>;

/** Returns how long each symptom lasted, as a percentage of the sum of all symptoms' days, the longest first. A symptom
 *  without an end date ends with its illness. */
export function symptomShares(conditions: readonly Ill[], now = new Date()): SymptomShare[] {
  const days = new Map<string, number>();
  for (const { dateCompleted: over, isActive, symptoms = [] } of conditions)
    for (const { dateCompleted, dateCreated, name: stored } of symptoms) {
      const name = shortened(getDecodedValue(stored));
      const end = dateCompleted || (!isActive && over);
      const lasted = wholeDays(new Date(dateCreated), end ? new Date(end) : now);
      days.set(name, (days.get(name) ?? 0) + Math.max(1, lasted));
    }
  const total = [...days.values()].reduce((sum, count) => sum + count, 0) || 1;
  return [...days]
    .reverse()
    .sort(([, one], [, other]) => other - one)
    .map(([name, count]) => ({ name, share: toHundredths((count / total) * 100) }));
}

/** Returns at most `MAX_BARS` bars, one for each symptom. If there are more symptoms, the last bar stands for all
 *  others. */
export function barsOf(shares: readonly SymptomShare[]): SymptomShare[] {
  if (shares.length <= MAX_BARS) return [...shares];
  const rest = shares.slice(MAX_BARS - 1).reduce((sum, { share }) => sum + share, 0);
  return [...shares.slice(0, MAX_BARS - 1), { name: 'Other', share: toHundredths(rest) }];
}
