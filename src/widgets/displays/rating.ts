/** Rating by a doctor's patients: the average of 0 to 5 stars, and the number of ratings. */
export interface RatingScore {
  avg: number;
  count: number;
}

/** Returns how much of each of the five stars is filled, in percent. A star is empty, half or full. */
export const starWidths = (average: number): number[] =>
  [0, 1, 2, 3, 4].map((star) => {
    const rest = average - star;
    if (rest <= 0) return 0;
    return rest < 0.5 ? 50 : 100;
  });
