/** What a doctor's patients gave: the average of 0 to 5 stars, and how many rated. */
export interface RatingScore {
  avg: number;
  count: number;
}

/** How much of each of the five stars is filled, in percent. A star is empty, half or full. */
export const starWidths = (average: number): number[] =>
  [0, 1, 2, 3, 4].map((star) => {
    const rest = average - star;
    if (rest <= 0) return 0;
    return rest < 0.5 ? 50 : 100;
  });
