import { compareTexts, nomenclature, texts } from '../../../localization';
import type { VerifiedDoctorService } from '../../verified-doctor-service';
import { ALL, type CountryLists, type Option } from './search-filter';

const textOf = (key = ''): string => (texts as unknown as Record<string, string | undefined>)[key] ?? '';

/** Returns the countries in which patients can search for doctors. */
export const countryOptions = (): Option[] =>
  nomenclature.locationCountry.map(({ key, value }) => ({ text: textOf(key), value: String(value) }));

/** Returns the languages that doctors may speak. The first option is "all". */
export function languageOptions(): Option[] {
  const languages = nomenclature.communicationLanguage.map(({ key, value }) => ({
    text: textOf(key),
    value: String(value),
  }));
  return [{ text: texts.allLanguages, value: ALL }, ...languages.sort((a, b) => compareTexts(a.text, b.text))];
}

/** Returns the specialties and cities that a patient can choose in a country. */
export function listsOf(
  directory: Pick<VerifiedDoctorService, 'getAvailableCities' | 'getAvailableSpecialties'>,
  country?: string,
): CountryLists {
  const cities = directory.getAvailableCities(country);
  return {
    allSpecialties: directory.getAvailableSpecialties(country),
    allCities: [{ text: texts.allCities, value: ALL }, ...cities],
    hasLocationData: cities.length > 0,
  };
}
