/** The code in an entry of the country list: "+359" of "Bulgaria +359". */
export const codeOf = (entry: string): string => /\+\d+$/.exec(entry)?.[0] ?? '';

/** As it is stored, of such an entry or of the code alone. */
export const plainCodeOf = (entry: string): string => (codeOf(entry) || entry).replace('+', '');

/** The country of a choice. Of a code alone, the first country that has it. */
export const countryOf = (entries: readonly string[], choice = ''): string | undefined =>
  entries.includes(choice) ? choice : entries.find((entry) => codeOf(entry) === choice);
