import type { PushPayload } from '../../shell/notifications/payloads';
import type { Services } from '../../shell/services';
import type { CallViewModel } from '../screen/call-view-model';
import { videoCallView } from '../views';
import { followCall } from './follow-call';
import { openCall } from './open-call';
import { readCall } from './read-call';

/** The doctor ends a call with a message. Its conversation may not be open to read it, or can't. Answers whether it was such
 *  a message, or one of a new call in its place. */
export async function closeEndedCall(payload: PushPayload, services: Services): Promise<boolean> {
  const { reports, viewService } = services;
  const { messageId, shareId } = payload;
  if (!messageId || !viewService.isBound(videoCallView)) return false;
  const call = viewService.getViewModel(videoCallView) as CallViewModel;
  if (call.thread.shareId !== shareId) return false;
  try {
    const { originalMessage } = await readCall(payload, services);
    const next = followCall([originalMessage], services);
    if (next) openCall(next, services);
    return Boolean(next) || call.callClosed;
  } catch (error) {
    reports.trackError(error);
    call.isBehind = true;
    return false;
  }
}
