import { config } from '../config';
import { texts } from '../localization';
import type { Services } from '../shell/services';
import { stored } from '../shell/storage/keys';
import type { StoredValue } from '../shell/storage/stored-value';
import type { PatientProfile } from './model/patient-profile';
import type { DisplayUnit, VitalSigns } from './model/vital-signs';

export type UnitKey = 'weightUnit' | 'heightUnit' | 'temperatureUnit' | 'bloodGlucoseUnit';

/** Value of the feature flag "defaultUnits". The service can set it for all users of a clinic or for a single user. */
export interface UnitSettings {
  allowUserToChangeUnits?: boolean;
  isImperial?: boolean;
}

/** Value of the feature flag "defaultUnits", which is read before the first record is shown. */
let settings: UnitSettings | undefined;

export const keepUnitSettings = (flag?: UnitSettings): void => {
  settings = flag;
};

/** Returns whether metric units are the default for a language. They are also the default without a language. */
export const isMetricLanguage = (language?: string): boolean => language !== 'en';

const measurementUnit = (flag?: UnitSettings, language?: string): DisplayUnit =>
  (flag && !flag.isImperial) || isMetricLanguage(language) ? 1 : 0;

/** Returns the unit in which a value is shown and entered: 0 for the US unit, 1 for the metric unit. */
export const displayUnitOf = (record: VitalSigns, key: UnitKey): DisplayUnit =>
  record[key] ?? config.featuresConfig.defaultUnits?.[key] ?? measurementUnit(settings, texts._language);

/** Returns the default unit of a field: 0 for the US unit, 1 for the metric one. If the configuration has no default
 *  for the field, the language decides. */
export const getDefaultUnit = (key: UnitKey, language?: string): DisplayUnit =>
  config.featuresConfig.defaultUnits?.[key] ?? (isMetricLanguage(language) ? 1 : 0);

/** Resolves with the default for all units: 0 for US units, 1 for metric units. */
export const getDefaultMeasurementUnit = async (
  { user }: Pick<Services, 'user'>,
  language = texts._language,
): Promise<DisplayUnit> =>
  measurementUnit((await user.getFeatureFlag('defaultUnits')) as UnitSettings | undefined, language);

/** Returns a shared record with the units for its visitor: those that were chosen on this device, or else the default
 *  units. */
export const setShareUnits = (record: PatientProfile): PatientProfile => ({
  ...record,
  weightUnit: stored.weightUnitShare.read() ?? getDefaultUnit('weightUnit', texts._language),
  heightUnit: stored.heightUnitShare.read() ?? getDefaultUnit('heightUnit', texts._language),
  temperatureUnit: stored.temperatureUnitShare.read() ?? getDefaultUnit('temperatureUnit'),
  bloodGlucoseUnit: stored.bloodGlucoseUnitShare.read() ?? getDefaultUnit('bloodGlucoseUnit'),
});

/** Stores the unit that a visitor of a shared record has chosen. Does nothing for other fields, because visitors can't
 *  change them. */
export function keepShareUnit(key: string, value: unknown): void {
  const unit: StoredValue<DisplayUnit> | undefined = stored[`${key as UnitKey}Share`];
  unit?.write(value as DisplayUnit);
}
