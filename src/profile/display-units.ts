import { config } from '../config';
import { texts } from '../localization';
import type { Services } from '../shell/services';
import { stored } from '../shell/storage/keys';
import type { StoredValue } from '../shell/storage/stored-value';
import type { PatientProfile } from './model/patient-profile';
import type { DisplayUnit, VitalSigns } from './model/vital-signs';

export type UnitKey = 'weightUnit' | 'heightUnit' | 'temperatureUnit' | 'bloodGlucoseUnit';

/** What the flag "defaultUnits" says, of the edition or of the user. */
export interface UnitSettings {
  allowUserToChangeUnits?: boolean;
  isImperial?: boolean;
}

/** As they are known: the profile's services read them before the first record is shown. */
let settings: UnitSettings | undefined;

export const keepUnitSettings = (flag?: UnitSettings): void => {
  settings = flag;
};

/** A missing language counts as metric. */
export const isMetricLanguage = (language?: string): boolean => language !== 'en';

const measurementUnit = (flag?: UnitSettings, language?: string): DisplayUnit =>
  (flag && !flag.isImperial) || isMetricLanguage(language) ? 1 : 0;

/** The unit in which a person sees and enters a value. Whoever has chosen none, as every newcomer, gets the edition's, else
 *  that of the flag and the language. What is stored has a unit of its own and stays as it is. */
export const displayUnitOf = (record: VitalSigns, key: UnitKey): DisplayUnit =>
  record[key] ?? config.featuresConfig.defaultUnits?.[key] ?? measurementUnit(settings, texts._language);

/** The edition's unit of a field, else that of the language. */
export const getDefaultUnit = (key: UnitKey, language?: string): DisplayUnit =>
  config.featuresConfig.defaultUnits?.[key] ?? (isMetricLanguage(language) ? 1 : 0);

/** The user may have units of their own. */
export const getDefaultMeasurementUnit = async (
  { user }: Pick<Services, 'user'>,
  language = texts._language,
): Promise<DisplayUnit> =>
  measurementUnit((await user.getFeatureFlag('defaultUnits')) as UnitSettings | undefined, language);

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
  const unit: StoredValue<DisplayUnit> | undefined = stored[`${key as UnitKey}Share`];
  unit?.write(value as DisplayUnit);
}
