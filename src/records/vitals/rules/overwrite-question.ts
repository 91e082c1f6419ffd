import { format, texts } from '../../../localization';
import { serviceClock } from '../../../shell/requests/service-clock';

/** Minutes within which two changes count as one. The value between them isn't kept in the history. */
const CORRECTION_MINUTES = 5;

const inMinutes = (count: number): string => `${count} ${count === 1 ? texts.minute : texts.minutes}`;

/** Returns the question before a new value replaces the last one. Returns undefined if both are kept. */
export function overwriteQuestion(lastChange: Date | null, now = serviceClock.now()): string | undefined {
  if (!lastChange) return undefined;
  const minutes = (now.getTime() - lastChange.getTime()) / 60_000;
  if (minutes >= CORRECTION_MINUTES) return undefined;
  // `minutes` is negative if the last change came from a device whose clock is ahead.
  const passed = Math.max(0, Math.floor(minutes));
  return format(
    texts.overwriteVital_confirmMessage,
    passed ? inMinutes(passed) : texts.overwriteVital_lessThanAMinute,
    inMinutes(CORRECTION_MINUTES - passed),
  );
}
