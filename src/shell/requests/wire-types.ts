/** A date, mostly with its time, as ISO 8601 text. */
export type IsoDate = string;

/** A plain text, or one text in several languages ("en: Heart, de: Herz"). Never shown as it stands. */
export type MultilingualText = string;
