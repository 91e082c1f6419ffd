import { parseJson } from '../../shell/storage/stored-value';
import type { Conclusion } from '../model/conclusion';
import type { ThreadMessage } from '../model/thread-message';

/** The server sends it as JSON text. A conversation that is open has already read it. */
export function conclusionOf({ conclusion }: Pick<ThreadMessage, 'conclusion'>): Conclusion | undefined {
  if (!conclusion) return;
  const read: unknown = typeof conclusion === 'string' ? parseJson(conclusion) : conclusion;
  return typeof read === 'object' && read ? (read as Conclusion) : undefined;
}
