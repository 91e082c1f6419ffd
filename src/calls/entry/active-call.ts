import { parseDate } from '../../localization';
import type { ThreadMessage } from '../../messages';
import type { ShellServices } from '../../shell/services';
import { isCallStart } from '../model/call-message';

/** Milliseconds for which a call can be joined after it has started. */
const JOINABLE = 5_400_000;

const DAY = 86_400_000;

/** Returns the ids of the calls that end in these messages. */
export const endedCalls = (messages: ThreadMessage[]): (string | undefined)[] =>
  messages.filter(({ callRequestEnd }) => callRequestEnd).map(({ callId }) => callId);

const timeOf = ({ date }: ThreadMessage): number => parseDate(date)?.getTime() ?? 0;

/** Returns a time that is certainly not later than the real time now. While the service's time isn't known, this time
 *  is used to decide whether a call is too old to join. The device's clock can't be used for that as it is, because if
 *  it is fast, a new call would seem too old. */
const earliestNow = (messages: ThreadMessage[]): Date =>
  // The device's clock may be up to a day fast, so a day is subtracted from its time. But the real time can't be
  // earlier than the newest message.
  new Date(Math.max(Date.now() - DAY, ...messages.map(timeOf)));

/** Returns the newest call in these messages if it can still be joined. `since` is the start of the call that the user
 *  is in or has just accepted. Earlier calls are ignored: they may have ended, but the message that says so may be
 *  missing from `messages`. */
export function findActiveCall(
  messages: ThreadMessage[],
  clock: Pick<ShellServices['serviceClock'], 'now'>,
  since = 0,
): ThreadMessage | undefined {
  const start = messages.findLast((one) => isCallStart(one) && !one.isOutgoing && timeOf(one) >= since);
  if (!start || endedCalls(messages).includes(start.callId)) return;
  return clock.now(earliestNow(messages)).getTime() - timeOf(start) < JOINABLE ? start : undefined;
}
