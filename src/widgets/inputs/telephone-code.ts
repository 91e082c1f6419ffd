/** Returns the telephone code in an item of the country list: "+359" for "Bulgaria +359". */
export const codeOf = (entry: string): string => /\+\d+$/.exec(entry)?.[0] ?? '';

/** Returns the telephone code without "+", as it is stored. Accepts an item of the country list, or the code alone. */
export const plainCodeOf = (entry: string): string => (codeOf(entry) || entry).replace('+', '');

/** Returns the item of the country list for `choice`, which is such an item or only a telephone code. */
export const countryOf = (entries: readonly string[], choice = ''): string | undefined =>
  entries.includes(choice) ? choice : entries.find((entry) => codeOf(entry) === choice);
