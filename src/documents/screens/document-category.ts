import type { config } from '../../config';
import { texts } from '../../localization';

/** Category of documents. A clinic's edition can define categories of its own, with additional fields. */
export type DocumentCategory = (typeof config.featuresConfig.patientImagesCategories)[number] & {
  disableFileUpload?: boolean;
};

/** Returns the text that `texts` has for `key`. The configuration of a category contains such keys, so that its texts
 *  are translated. */
export const textOf = (key: string): string => String((texts as unknown as Record<string, unknown>)[key] ?? '');
