const round = (value: number, decimals = 2): number => Number(value.toFixed(decimals));

const MG_DL_IN_MMOL_L = 18.018018;

/** Converts units. All results have at most two decimals. */
export const unitConverter = {
  fahrenheitToCelsius: (degrees: number) => round((degrees - 32) / 1.8),
  celsiusToFahrenheit: (degrees: number) => round(1.8 * degrees + 32),
  mgDlToMmL: (value: number) => round(value / MG_DL_IN_MMOL_L),
  mmLToMgDl: (value: number) => round(value * MG_DL_IN_MMOL_L),
  lbToKg: (pounds: number) => round(pounds * 0.45359237),
  kgToLb: (kilograms: number) => round(kilograms * 2.20462262185),
  inchesToMeters: (inches: number) => round(inches * 0.0254),
  /** Returns whole centimetres. */
  inchesToCentimeters: (inches: number) => round(100 * round(inches * 0.0254)),
  /** Returns null in place of a part that is 0. */
  inchesToFeetAndInches(inches?: number | null): { feet: number | null; inches: number | null } {
    // Rounds first, because 71.97 inches are 6 feet, not 5 feet 12.
    const total = round(inches ?? 0, 1);
    return { feet: Math.floor(total / 12) || null, inches: round(total % 12, 1) || null };
  },
};
