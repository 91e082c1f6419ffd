import { config } from '../config';
import { parseJson } from '../shell/storage/stored-value';
import { pageValues } from './page-values';

/** What the page's address says after its "?", as written there; a name without a value is true. An address with two
 *  "?" says nothing. */
export function getCurrentParams(address = location.href): Record<string, string | true | undefined> {
  const [, query, ...more] = address.split('?');
  if (query === undefined || more.length) return {};
  const pairs = query.split('#')[0]!.split('&').filter(Boolean);
  return Object.fromEntries(
    pairs.map((pair) => {
      const [name, value] = pair.split('=');
      return [name, value ?? true];
    }),
  );
}

/** Whatever links bring may be broken: that counts as absent. */
export function decode(text: unknown): string | undefined {
  try {
    return typeof text === 'string' ? decodeURIComponent(text) : undefined;
  } catch {
    return undefined;
  }
}

export function decodeRecord<Value extends object>(text: unknown): Value | undefined {
  const value = parseJson<Value>(decode(text) ?? '');
  return value && typeof value === 'object' ? value : undefined;
}

/** The page asks and checks what the configuration says. */
export const useEssentialsConfig = (): boolean => pageValues.isOrdavioLogin || config.isWhiteLabel;
