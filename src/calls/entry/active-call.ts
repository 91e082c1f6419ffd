import { parseDate } from '../../localization';
import type { ThreadMessage } from '../../messages';

/** how long a call can be joined, in milliseconds */
const JOINABLE = 5_400_000;

export const isCallStart = ({ callRequestStart, groupCallRequestStart }: ThreadMessage): boolean =>
  Boolean(callRequestStart || groupCallRequestStart);

/** The ids of the calls that end in these messages. */
export const endedCalls = (messages: ThreadMessage[]): (string | undefined)[] =>
  messages.filter(({ callRequestEnd }) => callRequestEnd).map(({ callId }) => callId);

/** The newest call in these messages, as long as somebody may still be in it. */
export function findActiveCall(messages: ThreadMessage[], now = Date.now()): ThreadMessage | undefined {
  const start = messages.findLast((message) => isCallStart(message) && !message.isOutgoing);
  if (!start || endedCalls(messages).includes(start.callId)) return;
  return now - (parseDate(start.date)?.getTime() ?? 0) < JOINABLE ? start : undefined;
}
