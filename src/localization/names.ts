/** A full name and its parts. An empty part is a blank, so that parts can be shown side by side. */
export interface PersonName {
  name: string;
  firstName: string;
  middleName: string;
  lastName: string;
  initials: string;
}

/** Splits a name as people write it: "Anna Maria Lind, MD" has the last name "Lind, MD". */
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
  const initials = [firstName, lastName].map((part) => part.charAt(0).toUpperCase()).join('');
  return { name, firstName, middleName: middle || ' ', lastName, initials };
}
