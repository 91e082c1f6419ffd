import { serviceClock } from '../../../shell/requests/service-clock';
import { consts } from '../consts';

const { DAY, MONTH, WEEK, YEAR } = consts.TIME_PERIOD;

export type Period = (typeof consts.TIME_PERIOD)[keyof typeof consts.TIME_PERIOD];

/** number of days that each period reaches back */
export const daysOf: Record<Period, number> = {
  [DAY]: 0,
  [WEEK]: consts.DAYS_IN_WEEK,
  [MONTH]: consts.DAYS_IN_MONTH,
  [YEAR]: consts.DAYS_IN_YEAR,
};

export interface Span {
  start: Date;
  end: Date;
}

/** Returns start and end of a period: from the beginning of its first day to the end of today. */
export function spanOf(period: Period): Span {
  const now = serviceClock.now();
  const dayFrom = (offset: number) => new Date(now.getFullYear(), now.getMonth(), now.getDate() + offset);
  return { start: dayFrom(-daysOf[period]), end: new Date(dayFrom(1).getTime() - 1) };
}
