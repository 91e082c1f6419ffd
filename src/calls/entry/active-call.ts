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

/** Returns an estimate of the current time that isn't too late, even if the device's clock is a day fast. Otherwise, a
 *  new call could seem too old to join. */
const earliestNow = (messages: ThreadMessage[]): Date => new Date(Math.max(Date.now() - DAY, ...messages.map(timeOf)));

/** Returns the newest call in these messages if it can still be joined. Calls from before `since` are ignored, because
 *  the message that ends them may be missing. */
export function findActiveCall(
  messages: ThreadMessage[],
  clock: Pick<ShellServices['serviceClock'], 'now'>,
  since = 0,
): ThreadMessage | undefined {
  const start = messages.findLast((one) => isCallStart(one) && !one.isOutgoing && timeOf(one) >= since);
  if (!start || endedCalls(messages).includes(start.callId)) return;
  return clock.now(earliestNow(messages)).getTime() - timeOf(start) < JOINABLE ? start : undefined;
}
