/*
 * Compares parsed dates to find the last card seen by the other side and to pick the later of two
 * dates.
 */
import { parseDate } from '../../localization';
import type { IsoDate } from '../../shell/requests/wire-types';
import type { PreparedMessage } from '../model/prepared-message';

/** Returns the newest card that the other side has seen. */
export function lastSeenCard(cards: PreparedMessage[], seenUntil?: IsoDate): PreparedMessage | undefined {
  const seen = parseDate(seenUntil);
  if (!seen) return;
  // Scanning from the end yields the newest match only if `cards` is in ascending date order.
  for (let index = cards.length - 1; index >= 0; index--) if (cards[index]!.originalDate <= seen) return cards[index];
}

export function laterOf(date: IsoDate | undefined, other: IsoDate | undefined): IsoDate | undefined {
  const [one, two] = [parseDate(date), parseDate(other)];
  // If neither date can be parsed, `other` is returned unchanged.
  if (!one || !two) return one ? date : other;
  return one >= two ? date : other;
}
