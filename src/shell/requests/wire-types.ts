/** Date as ISO 8601 text, usually with a time. */
export type IsoDate = string;

/** Plain text, or one text in several languages ("en: Heart, de: Herz"). Pick the page's language before you show
 *  it. */
export type MultilingualText = string;
