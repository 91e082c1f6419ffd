import type { SpecialtyOption } from '../../model/directory-search';

/** The specialties that the landing offers, of a list by name: first those with a place of their own. */
export const featuredSpecialties = (specialties: SpecialtyOption[]): SpecialtyOption[] =>
  specialties
    .filter(({ isFeatured }) => isFeatured)
    .sort((a, b) => (a.featureOrder || Number.POSITIVE_INFINITY) - (b.featureOrder || Number.POSITIVE_INFINITY) || 0);
