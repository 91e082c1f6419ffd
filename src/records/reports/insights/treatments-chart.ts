import { formatDate, formatNumber, scheduledDatesHelper, texts } from '../../../localization';
import type { Chart } from '../../../widgets/charts/chart';
import type { Treatment } from '../../model/treatment';
import { dayAfter, dayNumber, wholeDays } from '../calendar-days';
import { shortened } from './symptoms-chart';

/** Returns the size (in days) and the number of the groups (`buckets`) into which the chart puts its days. All groups
 *  have the same size. */
export function buckets(days: number, periods: number): { size: number; count: number } {
  if (periods === 0) return { size: days, count: 1 };
  if (days < periods) return { size: 1, count: days };
  // The size is rounded down, so some days can be left over. One more group is added for them. That isn't always
  // enough: 7 days in 4 periods give 5 groups of one day, and the chart doesn't show the last two days.
  return { size: Math.floor(days / periods), count: periods + 1 };
}

/** Returns a chart that shows how often each item of the treatment, such as a medicine, was taken. The highest count is
 *  100 percent. Returns undefined if no item was taken. */
export function treatmentsChart(treatment: Treatment | undefined, periods: number): Chart | undefined {
  const taken = (treatment?.items ?? []).flatMap(({ dateCreated, name, pastTimes = [] }) => {
    const intakes = pastTimes.filter(({ isSkipped }) => !isSkipped).map(({ assignedDate }) => new Date(assignedDate));
    return intakes.length ? [{ name, begun: new Date(dateCreated), intakes }] : [];
  });
  if (!taken.length) return;
  const times = taken
    .flatMap(({ begun, intakes }) => [begun, ...intakes])
    .sort((one, other) => one.getTime() - other.getTime());
  const first = times[0]!;
  const last = times.at(-1)!;
  const { count, size } = buckets(wholeDays(first, last) + 2, periods);
  const counts = taken.map(({ intakes }) => {
    const sums = Array<number>(count).fill(0);
    for (const intake of intakes) {
      const bucket = Math.floor((dayNumber(intake) - dayNumber(first)) / size);
      if (bucket < count) sums[bucket]!++;
    }
    return sums;
  });
  const most = Math.max(1, ...counts.flat());
  const day = (number: number) => formatDate(dayAfter(first, number), scheduledDatesHelper.FORMAT1);
  return {
    name: texts.treatments,
    labels: Array.from({ length: count }, (_, bucket) => {
      const start = day(bucket * size);
      return size === 1 ? start : `${start} - ${day((bucket + 1) * size - 1)}`;
    }),
    series: taken.map(({ name }, item) => ({
      name: shortened(name),
      values: counts[item]!.map((sum) => (sum ? (100 * sum) / most : null)),
      tips: counts[item]!.map(() => shortened(name)),
      notes: counts[item]!.map((sum) => formatNumber(sum)),
    })),
    // The last bucket may reach beyond the last dose. The period ends with that dose.
    period: { start: first, end: new Date(Math.min(dayAfter(first, count * size).getTime() - 1, last.getTime())) },
    scale: { min: 0, max: 120, step: 20, words: { 0: formatNumber(0), 100: formatNumber(most) } },
  };
}
