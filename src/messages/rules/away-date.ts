import type { AwayMode } from '../../doctors';
import { parseDate } from '../../localization';
import { serviceNow } from '../../shell/requests/service-clock';

/** Returns when the doctor will be back, or undefined if the doctor isn't away. */
export function getAvailableDate(awayMode?: AwayMode | null): Date | undefined {
  const date = parseDate(awayMode?.untilDate);
  return date && date.getTime() > serviceNow() ? date : undefined;
}
