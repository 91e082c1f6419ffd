/** Entry of a list of choices. "Not set" has an empty id. */
export interface Entry {
  id: string | number;
  name: string;
}

/** Choice of a gender. `v` repeats `value` for scripts of clinics. */
export interface GenderOption {
  text: string;
  value: string | number;
  v: string | number;
}

export interface PatientSource {
  name: string;
  /** true if the person is asked for details about this source */
  showExtraField?: boolean;
}

/** Compares two ids as texts, because numbers sometimes arrive as texts. */
export const isSame = (a: unknown, b: unknown): boolean => String(a) === String(b);

/** Returns the list's entry for a stored choice, or the first entry if there is none. Searches by id, then by name,
 *  because older records have no id. */
export function preselect(list: Entry[] | null, stored?: Partial<Entry> | null): Entry | null {
  if (!list) return null;
  const { id = '', name = '' } = stored ?? {};
  const byId = id === '' ? undefined : list.find((entry) => isSame(entry.id, id));
  return byId ?? list.find((entry) => name && entry.name === name) ?? list[0] ?? null;
}
