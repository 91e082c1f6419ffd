import type { config } from '../../config';
import { texts } from '../../localization';

/** Category of documents. A clinic's edition can define more categories than ours, with more fields. */
export type DocumentCategory = (typeof config.featuresConfig.patientImagesCategories)[number] & {
  disableFileUpload?: boolean;
};

/** Returns the text with this key. Categories name their texts by keys. */
export const textOf = (key: string): string => String((texts as unknown as Record<string, unknown>)[key] ?? '');
