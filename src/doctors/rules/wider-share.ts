import { DataVisibility, type Share } from '../model/share';

type Choice = Pick<Share, 'dataVisibilityType' | 'endDate' | 'profileVisible' | 'startDate'>;

/** Returns settings with which a doctor can see all data that `one` or `other` allows. */
export function widerShare(one: Choice, other: Choice): Choice {
  const profileVisible = one.profileVisible || other.profileVisible;
  const all = [one, other].find(({ dataVisibilityType }) => dataVisibilityType === DataVisibility.All);
  const periods = [one, other].filter(({ dataVisibilityType }) => dataVisibilityType === DataVisibility.Period);
  const [period] = periods;
  if (all || !period) return { ...(all ?? one), profileVisible };
  // A start of null means that the period has no beginning, and an end of null that it has no end.
  const dates = (name: 'endDate' | 'startDate') => periods.map((choice) => choice[name]).sort();
  const [startDate, endDate] = [dates('startDate'), dates('endDate')];
  return {
    profileVisible,
    dataVisibilityType: DataVisibility.Period,
    startDate: startDate.includes(null) ? null : startDate[0]!,
    endDate: endDate.includes(null) ? null : endDate.at(-1)!,
  };
}
