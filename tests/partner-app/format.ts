/**
 * Puts the unit after a number of minutes: 30 becomes "30 min".
 */
export const format = (minutes: number): string => `${minutes} min`;
