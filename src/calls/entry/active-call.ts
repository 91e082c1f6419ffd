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

type Clock = Pick<ShellServices['serviceClock'], 'now'>;

/** Somebody may still be in a call that began then. Where only the device says what time it is, its clock can be a day fast,
 *  and then somebody who calls right now would count as missed. `newest`: the latest time that is known of the service. */
export const mayRun = (start: number, clock: Clock, newest = start): boolean =>
  clock.now(new Date(Math.max(Date.now() - DAY, newest))).getTime() - start < JOINABLE;

/** The newest call in these messages, as long as somebody may still be in it. */
export function findActiveCall(messages: ThreadMessage[], clock: Clock): ThreadMessage | undefined {
  const start = messages.findLast((message) => isCallStart(message) && !message.isOutgoing);
  if (!start || endedCalls(messages).includes(start.callId)) return;
  return mayRun(timeOf(start), clock, Math.max(...messages.map(timeOf))) ? start : undefined;
}
