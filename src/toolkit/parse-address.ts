/** Nothing for what is no address. `URL.parse` does the same, in browsers that are newer than many phones. */
export function parseAddress(address: string, base?: string): URL | undefined {
  try {
    return new URL(address, base);
  } catch {
    return undefined;
  }
}
