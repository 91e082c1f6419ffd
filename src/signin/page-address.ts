import { config } from '../config';
import { parseJson } from '../shell/storage/stored-value';
import { pageValues } from './page-values';

/** Returns the parameters after the "?" of an address, without decoding them. A name without a value is true. An
 *  address with two "?" gives no parameters. */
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

/** Decodes a text from a link. Returns undefined if the text can't be decoded. */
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

/** Returns whether the configuration of the clinic or the partner decides which fields the profile form shows and
 *  requires. */
export const useEssentialsConfig = (): boolean => pageValues.isOrdavioLogin || config.isWhiteLabel;
