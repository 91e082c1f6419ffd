import type { Condition } from '../../model/condition';

/** Percentage of days on which the patient was ill, for each month from January on. A day with two conditions counts
 *  twice, so a percentage can be above 100. */
export type YearShares = number[];

const MONTHS = 12;

/** Returns for each year the percentage of ill days in each month. Years without an ill day are missing. */
export function conditionShares(
  conditions: readonly Pick<Condition, 'dateCreated' | 'dateUpdated'>[],
): Map<number, YearShares> {
  const years = new Map<number, YearShares>();
  for (const { dateCreated, dateUpdated } of conditions) {
    const end = new Date(dateUpdated);
    for (const day = new Date(dateCreated); day <= end; day.setDate(day.getDate() + 1)) {
      const [year, month] = [day.getFullYear(), day.getMonth()];
      const shares = years.get(year) ?? Array<number>(MONTHS).fill(0);
      shares[month]!++;
      years.set(year, shares);
    }
  }
  const daysOf = (year: number, month: number) => new Date(year, month + 1, 0).getDate();
  return new Map(
    [...years].map(([year, days]) => [year, days.map((count, month) => (count / daysOf(year, month)) * 100)]),
  );
}
