/** A part of a path: a text, or the record or list whose JSON text stood there. */
export type PathValue = string | object;

function readJson(text: string): PathValue | undefined {
  try {
    return JSON.parse(text);
  } catch {
    return undefined;
  }
}

/** Takes the first value off. JSON text may hold "/" as it is, so it goes on until it can be read. */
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

/** The values of a path, taken from the address as it was sent: the router's own reading loses encoded slashes. */
export function pathValues(address: string): PathValue[] {
  const path = address.split('?', 1)[0]!.replace(/^\/|\/$/g, '');
  const parts = path === '' ? [] : path.split('/').map(decodeURIComponent);
  const values: PathValue[] = [];
  while (parts.length > 0) values.push(take(parts));
  return values;
}

/** A name at the end of an operation's path: it is never taken for JSON. */
export const lastPart = (address: string): string => decodeURIComponent(address.split('?', 1)[0]!.split('/').at(-1)!);
