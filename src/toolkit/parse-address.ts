/** Returns the parsed address, or undefined if it is invalid. `URL.parse` would do the same, but browsers of many
 *  phones lack it. */
export function parseAddress(address: string, base?: string): URL | undefined {
  try {
    return new URL(address, base);
  } catch {
    return undefined;
  }
}
