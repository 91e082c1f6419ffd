import { formatDate, nomenclature, parseDate, scheduledDatesHelper, texts } from '../../localization';
import type { IsoDate } from '../../shell/requests/wire-types';
import type { RatingScore } from '../model/doctor-parts';

/** Rating of a doctor by one patient. */
export interface DoctorRating {
  /** whole stars, from 1 to 5 */
  rating: number;
  date: IsoDate;
  text?: string;
  patientData?: { sex?: number | string; age?: number } | null;
}

export interface ShownRating {
  reviewer: string;
  date: string;
  text?: string;
  reviewRate: RatingScore;
}

export const STARS = [5, 4, 3, 2, 1] as const;

/** Returns whole percentages for 5, 4, 3, 2 and 1 stars, which add up to 100. There must be at least one rating. If
 *  rounding makes the sum too small, the missing part is added to 5 stars. If rounding makes the sum too large, the
 *  excess is taken from the largest percentage. */
export function starSpread(ratings: readonly DoctorRating[]): number[] {
  const percents = STARS.map((star) => {
    const count = ratings.filter(({ rating }) => rating === star).length;
    return Math.round((100 * count) / ratings.length);
  });
  const rest = 100 - percents.reduce((sum, percent) => sum + percent);
  const taker = rest > 0 ? 0 : percents.indexOf(Math.max(...percents));
  return percents.map((percent, index) => (index === taker ? percent + rest : percent));
}

/** Returns the ratings ready for display, the newest first. */
export const shownRatings = (ratings: readonly DoctorRating[]): ShownRating[] =>
  ratings
    .map((rating) => ({ ...rating, day: parseDate(rating.date) ?? new Date(Number.NaN) }))
    .sort((one, other) => other.day.getTime() - one.day.getTime())
    .map(({ day, patientData, rating, text }) => ({
      reviewer: reviewerOf(patientData),
      date: formatDate(day, scheduledDatesHelper.FORMAT7),
      text,
      reviewRate: { avg: rating, count: 1 },
    }));

function reviewerOf(patient: DoctorRating['patientData']): string {
  const { age = 0, sex } = patient ?? {};
  const person = nomenclature.getText('sex', sex) || texts.anonymous;
  return age > 0 ? `${person}, ${age}` : person;
}
