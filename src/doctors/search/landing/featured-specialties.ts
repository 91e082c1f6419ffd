import { compareTexts } from '../../../localization';
import type { SpecialtyOption } from '../../model/directory-search';

/** The specialties that the landing offers: first those with a place of their own, then by name. */
export const featuredSpecialties = (specialties: SpecialtyOption[]): SpecialtyOption[] =>
  specialties
    .filter(({ isFeatured }) => isFeatured)
    .sort(
      (a, b) =>
        (a.featureOrder || Number.POSITIVE_INFINITY) - (b.featureOrder || Number.POSITIVE_INFINITY) ||
        compareTexts(a.text, b.text),
    );
