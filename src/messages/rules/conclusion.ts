import { parseJson } from '../../shell/storage/stored-value';
import type { Conclusion, Prescription } from '../model/conclusion';
import type { ThreadMessage } from '../model/thread-message';

/** The server sends it as JSON text. A conversation that is open has already read it. */
export function conclusionOf({ conclusion }: Pick<ThreadMessage, 'conclusion'>): Conclusion | undefined {
  if (!conclusion) return;
  const read: unknown = typeof conclusion === 'string' ? parseJson(conclusion) : conclusion;
  return typeof read === 'object' && read ? (read as Conclusion) : undefined;
}

/** A prescription is part of a conclusion, or was sent once more by itself. */
export function prescriptionOf(message: ThreadMessage): Prescription | undefined {
  if (message.conclusion) return conclusionOf(message)?.prescription;
  return message.customMessageData?.prescription as Prescription | undefined;
}
