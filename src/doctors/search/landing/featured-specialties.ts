import { compareTexts } from '../../../localization';
import type { SpecialtyOption } from '../../model/directory-search';

/** Returns the specialties for the start screen: first those with a fixed position, then the others by name. */
export const featuredSpecialties = (specialties: SpecialtyOption[]): SpecialtyOption[] =>
  specialties
    .filter(({ isFeatured }) => isFeatured)
    .sort(
      (a, b) =>
        (a.featureOrder || Number.POSITIVE_INFINITY) - (b.featureOrder || Number.POSITIVE_INFINITY) ||
        compareTexts(a.text, b.text),
    );
