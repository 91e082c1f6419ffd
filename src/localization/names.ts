/** Full name and its parts. A missing part is a space, so parts must be trimmed before they are shown. If there is no
 *  name at all, all parts are empty. */
export interface PersonName {
  name: string;
  firstName: string;
  middleName: string;
  lastName: string;
  initials: string;
}

/** Returns the first letter of a word as a capital. A visible letter can consist of several characters, such as a
 *  letter and its accent. */
export const initialOf = (word = ''): string => {
  const [letter = ''] = word.match(/\p{RI}{2}|\P{M}(?:\p{M}|\p{Emoji_Modifier}|\u200D\P{M})*/u) ?? [];
  const capital = letter.toUpperCase();
  return capital.length > letter.length ? letter : capital;
};

/** Splits a full name into its parts. A title after a comma belongs to the last name: for "Anna Maria Lind, MD", the
 *  last name is "Lind, MD". */
export function getNames(fullName: string | null | undefined): PersonName {
  const name = fullName?.trim() ?? '';
  if (!fullName) return { name, firstName: '', middleName: '', lastName: '', initials: '' };
  const comma = fullName.indexOf(',');
  const [plain, suffix] = comma > 0 ? [fullName.slice(0, comma), fullName.slice(comma)] : [fullName, ''];
  const words = plain.split(/\s+/);
  const last = words.pop();
  const middle = words.length > 1 ? words.pop() : '';
  const firstName = words.join(' ') || ' ';
  const lastName = last ? last + suffix : ' ';
  const initials = [firstName, lastName].map((part) => initialOf(part)).join('');
  return { name, firstName, middleName: middle || ' ', lastName, initials };
}
