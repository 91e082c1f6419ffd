import { format, texts } from '../../../localization';
import { serviceClock } from '../../../shell/requests/service-clock';

/** Changes that follow each other so soon count as one, and the value between them is lost. */
const CORRECTION_MINUTES = 5;

const inMinutes = (count: number): string => `${count} ${count === 1 ? texts.minute : texts.minutes}`;

/** What is asked before a value takes the place of the one before; nothing when both are kept. */
export function overwriteQuestion(lastChange: Date | null, now = serviceClock.now()): string | undefined {
  if (!lastChange) return undefined;
  const minutes = (now.getTime() - lastChange.getTime()) / 60_000;
  if (minutes >= CORRECTION_MINUTES) return undefined;
  // Another device's clock may have been ahead.
  const passed = Math.max(0, Math.floor(minutes));
  return format(
    texts.overwriteVital_confirmMessage,
    passed ? inMinutes(passed) : texts.overwriteVital_lessThanAMinute,
    inMinutes(CORRECTION_MINUTES - passed),
  );
}
