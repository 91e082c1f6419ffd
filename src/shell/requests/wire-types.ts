/** Date as ISO 8601 text, usually with a time. */
export type IsoDate = string;

/** Plain text, or one text in several languages ("en: Heart, de: Herz"). The page's language has to be picked before it
 *  is shown. */
export type MultilingualText = string;
