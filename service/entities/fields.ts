export type Fields = Record<string, unknown>;

const isFields = (value: unknown): value is Fields => typeof value === 'object' && value !== null;

/** Returns the values of a field. The name can have dots: "symptoms.name" is the field `name` inside `symptoms`. If
 *  `symptoms` is a list, the result contains the name of each entry. */
export function valuesAt(record: Fields, name: string): unknown[] {
  const [first, ...rest] = name.split('.') as [string, ...string[]];
  const value = record[first];
  const values = Array.isArray(value) ? value : [value];
  if (rest.length === 0) return values.length > 0 ? values : [undefined];
  return values.filter(isFields).flatMap((part) => valuesAt(part, rest.join('.')));
}

/** Returns a copy that has only the named fields, such as "name" and "symptoms.severity", and all ids. */
export function select(record: Fields, names: string[]): Fields {
  const copy: Fields = '_id' in record ? { _id: record._id } : {};
  const inner = new Map<string, string[]>();
  for (const name of names) {
    const [first, ...rest] = name.split('.') as [string, ...string[]];
    if (!(first in record)) continue;
    if (rest.length === 0) copy[first] = record[first];
    else inner.set(first, [...(inner.get(first) ?? []), rest.join('.')]);
  }
  for (const [name, wanted] of inner) {
    const value = record[name];
    const part = (entry: unknown) => (isFields(entry) ? select(entry, wanted) : entry);
    copy[name] = Array.isArray(value) ? value.map(part) : part(value);
  }
  return copy;
}
