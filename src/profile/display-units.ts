import { config } from '../config';
import { texts } from '../localization';
import type { Services } from '../shell/services';
import { stored } from '../shell/storage/keys';
import type { PatientProfile } from './model/patient-profile';
import type { DisplayUnit } from './model/vital-signs';

export type UnitKey = 'weightUnit' | 'heightUnit' | 'temperatureUnit' | 'bloodGlucoseUnit';

/** A missing language counts as metric. */
export const isMetricLanguage = (language?: string): boolean => language !== 'en';

/** The edition's unit of a field, else that of the language. */
export const getDefaultUnit = (key: UnitKey, language?: string): DisplayUnit =>
  config.featuresConfig.defaultUnits?.[key] ?? (isMetricLanguage(language) ? 1 : 0);

/** The user may have units of their own. */
export async function getDefaultMeasurementUnit(
  { user }: Pick<Services, 'user'>,
  language = texts._language,
): Promise<DisplayUnit> {
  const flag = (await user.getFeatureFlag('defaultUnits')) as { isImperial?: boolean } | undefined;
  return (flag && !flag.isImperial) || isMetricLanguage(language) ? 1 : 0;
}

/** Whoever looks at a shared record chooses units for themselves, on their device. */
export const setShareUnits = (record: PatientProfile): PatientProfile => ({
  ...record,
  weightUnit: stored.weightUnitShare.read() ?? getDefaultUnit('weightUnit', texts._language),
  heightUnit: stored.heightUnitShare.read() ?? getDefaultUnit('heightUnit', texts._language),
  temperatureUnit: stored.temperatureUnitShare.read() ?? getDefaultUnit('temperatureUnit'),
  bloodGlucoseUnit: stored.bloodGlucoseUnitShare.read() ?? getDefaultUnit('bloodGlucoseUnit'),
});

/** Other fields of a shared record can't be changed. */
export function keepShareUnit(key: string, value: unknown): void {
  const name = `${key}Share`;
  if (name === 'weightUnitShare' || name === 'heightUnitShare') stored[name].write(value as DisplayUnit);
  if (name === 'temperatureUnitShare' || name === 'bloodGlucoseUnitShare') stored[name].write(value as DisplayUnit);
}
