import type { config } from '../../config';
import { texts } from '../../localization';

/** Editions have more of them than ours, and say more of each. */
export type DocumentCategory = (typeof config.featuresConfig.patientImagesCategories)[number] & {
  disableFileUpload?: boolean;
};

/** Its texts are named by their keys. */
export const textOf = (key: string): string => String((texts as unknown as Record<string, unknown>)[key] ?? '');
