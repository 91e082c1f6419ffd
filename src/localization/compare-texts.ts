import { texts } from './texts';

let known: Intl.Collator | undefined;
let language: string | undefined;

/** Compares two texts for sorting in the alphabet of the page's language. The collator is cached, because
 *  `localeCompare` would look it up for each pair. */
export function compareTexts(one: string, other: string): number {
  if (!known || language !== texts._language) {
    language = texts._language;
    known = new Intl.Collator(language);
  }
  return known.compare(one, other);
}
