import type { AwayMode } from '../../doctors';
import { parseDate } from '../../localization';
import { serviceNow } from '../../shell/requests/service-clock';

/** When the doctor is back; nothing for a doctor who is there. */
export function getAvailableDate(awayMode?: AwayMode | null): Date | undefined {
  const date = parseDate(awayMode?.untilDate);
  return date && date.getTime() > serviceNow() ? date : undefined;
}
