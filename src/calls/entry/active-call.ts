import { parseDate } from '../../localization';
import type { ThreadMessage } from '../../messages';
import type { ShellServices } from '../../shell/services';
import { isCallStart } from '../model/call-message';

/** how long a call can be joined, in milliseconds */
const JOINABLE = 5_400_000;

const DAY = 86_400_000;

/** The ids of the calls that end in these messages. */
export const endedCalls = (messages: ThreadMessage[]): (string | undefined)[] =>
  messages.filter(({ callRequestEnd }) => callRequestEnd).map(({ callId }) => callId);

const timeOf = ({ date }: ThreadMessage): number => parseDate(date)?.getTime() ?? 0;

/** What time it may be where only the device says it: its clock can be a day fast, and then somebody who calls right now
 *  would count as missed. */
const earliestNow = (messages: ThreadMessage[]): Date => new Date(Math.max(Date.now() - DAY, ...messages.map(timeOf)));

/** The newest call in these messages, as long as somebody may still be in it. One from before `since` may never have got its
 *  end. */
export function findActiveCall(
  messages: ThreadMessage[],
  clock: Pick<ShellServices['serviceClock'], 'now'>,
  since = 0,
): ThreadMessage | undefined {
  const start = messages.findLast((one) => isCallStart(one) && !one.isOutgoing && timeOf(one) >= since);
  if (!start || endedCalls(messages).includes(start.callId)) return;
  return clock.now(earliestNow(messages)).getTime() - timeOf(start) < JOINABLE ? start : undefined;
}
