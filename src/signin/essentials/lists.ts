/** One entry of a list to choose from; the id of "Not set" is empty. */
export interface Entry {
  id: string | number;
  name: string;
}

/** The `v` is for scripts of editions. */
export interface GenderOption {
  text: string;
  value: string | number;
  v: string | number;
}

export interface PatientSource {
  name: string;
  /** The person says more about it. */
  showExtraField?: boolean;
}

/** Numbers arrive as texts now and then. */
export const isSame = (a: unknown, b: unknown): boolean => String(a) === String(b);

/** The stored entry in the page's list, else the first one. Names change with the language, but older records have
 *  nothing else. */
export function preselect(list: Entry[] | null, stored?: Partial<Entry> | null): Entry | null {
  if (!list) return null;
  const { id = '', name = '' } = stored ?? {};
  const byId = id === '' ? undefined : list.find((entry) => isSame(entry.id, id));
  return byId ?? list.find((entry) => name && entry.name === name) ?? list[0] ?? null;
}
