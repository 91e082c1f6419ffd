import { config } from '../../config';

/** Whether the service's own doctors answer patients of this country. */
export const takesCases = (country?: string): boolean => config.casesCountries.includes(country ?? '');
