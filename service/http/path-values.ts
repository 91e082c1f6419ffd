/** Part of a path: a text, or the object or list that the path contains as JSON. */
export type PathValue = string | object;

function readJson(text: string): PathValue | undefined {
  try {
    return JSON.parse(text);
  } catch {
    return undefined;
  }
}

/** Removes the first value from `parts` and returns it. JSON may contain "/", so parts are joined until they can be
 *  parsed. */
function take(parts: string[]): PathValue {
  if (/^[[{"]/.test(parts[0]!))
    for (let count = 1; count <= parts.length; count++) {
      const value = readJson(parts.slice(0, count).join('/'));
      if (value === undefined) continue;
      parts.splice(0, count);
      return value;
    }
  return parts.shift()!;
}

/** Returns the values in a path. The raw address is parsed, because the router's own parser loses encoded slashes. */
export function pathValues(address: string): PathValue[] {
  const path = address.split('?', 1)[0]!.replace(/^\/|\/$/g, '');
  const parts = path === '' ? [] : path.split('/').map(decodeURIComponent);
  const values: PathValue[] = [];
  while (parts.length > 0) values.push(take(parts));
  return values;
}

/** Returns the last part of a path as text. `pathValues` converts a part such as `["a"]` to a list; this function never
 *  does. */
export const lastPart = (address: string): string => decodeURIComponent(address.split('?', 1)[0]!.split('/').at(-1)!);
