import type { PatientProfile } from '../../../profile';
import { unitConverter } from '../../../shell/helpers/unit-converter';

/** Returns the body mass index for a stored weight, or 0 if the height isn't known. */
export function bodyMassIndex(pounds: number, { height }: PatientProfile): number {
  const metres = unitConverter.inchesToMeters(height ?? 0);
  return metres ? Number((unitConverter.lbToKg(pounds) / metres ** 2).toFixed(2)) : 0;
}
