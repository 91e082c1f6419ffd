export type { CodeItem, DoctorTitle, Relationship } from './codes/code-lists';
export { doctorHelper } from './codes/doctor-helper';
export { buildLanguageTexts, getLanguageText, getStrictLanguageText } from './codes/language-texts';
export { adjustNomenclature, nomenclature } from './codes/nomenclature';
export { NomenclatureLoader, type SystemPropertyTags } from './codes/nomenclature-loader';
export { compareTexts } from './compare-texts';
export { counted } from './counted';
export { calendar } from './dates/calendar';
export { formatDate } from './dates/format-date';
export { parseDate, readDate } from './dates/parse-date';
export { scheduledDatesHelper } from './dates/scheduled-dates';
export { fill, format } from './fill-text';
export { formatNumber } from './format-number';
export { installSignInTexts, installTexts } from './install-texts';
export { latinDigits } from './latin-digits';
export {
  loadTelephoneCodes,
  loadTimeZones,
  publishHomeLists,
  publishSignInLists,
  type TimeZone,
  timeZoneLabel,
} from './lists';
export { getNames, initialOf, type PersonName } from './names';
export { numberFormat } from './number-format';
export { texts } from './texts';
export type { TextTable } from './texts/english';
