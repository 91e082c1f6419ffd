import { parseJson } from '../../shell/storage/stored-value';
import type { Conclusion, Prescription } from '../model/conclusion';
import type { ThreadMessage } from '../model/thread-message';

/** Returns the conclusion of a message. The service sends it as a JSON string. In an open conversation, it is already
 *  parsed. */
export function conclusionOf({ conclusion }: Pick<ThreadMessage, 'conclusion'>): Conclusion | undefined {
  if (!conclusion) return;
  const read: unknown = typeof conclusion === 'string' ? parseJson(conclusion) : conclusion;
  return typeof read === 'object' && read ? (read as Conclusion) : undefined;
}

/** Returns the prescription of a message. It is part of a conclusion, or was sent separately. */
export function prescriptionOf(message: ThreadMessage): Prescription | undefined {
  if (message.conclusion) return conclusionOf(message)?.prescription;
  return message.customMessageData?.prescription as Prescription | undefined;
}
