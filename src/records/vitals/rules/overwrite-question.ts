import { format, texts } from '../../../localization';
import { serviceClock } from '../../../shell/requests/service-clock';

/** Number of minutes after a save during which a new value overwrites the saved one. */
const CORRECTION_MINUTES = 5;

const inMinutes = (count: number): string => `${count} ${count === 1 ? texts.minute : texts.minutes}`;

/** Returns the question to ask if a new value would overwrite the last one, otherwise undefined. */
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
