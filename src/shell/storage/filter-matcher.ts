type Fields = Record<string, unknown>;

interface Pattern {
  $regex: string;
  $options?: string;
}

/** Returns whether a record in memory matches a filter of the server. */
export function isFilterMatchingEntity(filter: Fields, record: Fields): boolean {
  const { $or, $and } = filter as { $or?: Fields[]; $and?: Fields[] };
  if ($or) return $or.some((part) => isFilterMatchingEntity(part, record));
  if ($and) return $and.every((part) => isFilterMatchingEntity(part, record));
  return Object.entries(filter).every(([name, condition]) => matches(record, name.split('.'), condition));
}

function matches(record: Fields, [name = '', ...rest]: string[], condition: unknown): boolean {
  const value = record[name];
  // "items.name" matches if any element of the list `items` has this `name`.
  if (rest.length) return Array.isArray(value) && value.some((element) => matches(element, rest, condition));
  return isPattern(condition) ? matchesPattern(value, condition) : value === condition;
}

const isPattern = (condition: unknown): condition is Pattern =>
  typeof condition === 'object' && condition !== null && '$regex' in condition;

/** Returns whether a value matches a pattern. The pattern contains what the user has typed, so it can be invalid. An
 *  invalid pattern matches nothing. */
function matchesPattern(value: unknown, { $regex, $options }: Pattern): boolean {
  try {
    return new RegExp($regex, $options).test(String(value ?? ''));
  } catch {
    return false;
  }
}
