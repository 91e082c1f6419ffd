import { config } from '../../config';

/** Returns whether the service's own doctors take cases from this country. */
export const takesCases = (country?: string): boolean => config.casesCountries.includes(country ?? '');
