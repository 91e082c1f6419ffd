/** Cleans a code or address that was copied: removes invisible characters, and shortens long dashes. */
export const plainCode = (text: string): string =>
  text
    .replace(/\p{Cf}/gu, '')
    .replace(/\p{Pd}/gu, '-')
    .trim();

const APOSTROPHES = /[’‘ʼ`´′]/g;

/** Returns a name in a form that can be compared. People type the same name with different capitals and spaces, and
 *  phones insert different apostrophes. */
export const comparableName = (name: string): string =>
  plainCode(name.normalize('NFKC')).replace(APOSTROPHES, "'").replace(/\s+/g, ' ').toLocaleLowerCase();
