import type { PushPayload } from '../../shell/notifications/payloads';
import type { Services } from '../../shell/services';
import type { CallViewModel } from '../screen/call-view-model';
import { videoCallView } from '../views';
import { readCall } from './accept-call';
import { endedCalls } from './active-call';

/** The doctor ends a call with a message. Its conversation may not be open to read it: then the user would wait for them
 *  with the camera on. Answers whether it was such a message. */
export async function closeEndedCall(payload: PushPayload, services: Services): Promise<boolean> {
  const { messageController, reports, viewService } = services;
  const { messageId, shareId } = payload;
  if (!messageId || !viewService.isBound(videoCallView)) return false;
  const call = viewService.getViewModel(videoCallView) as CallViewModel;
  const isRead = messageController.getThreadViewModel()?.thread?.shareId === shareId;
  if (isRead || call.thread.shareId !== shareId || !call.isInFront()) return false;
  try {
    const { originalMessage } = await readCall(payload, services);
    if (!call.isInFront() || !endedCalls([originalMessage]).includes(call.callId)) return false;
    call.closeCall();
    return true;
  } catch (error) {
    reports.trackError(error);
    return false;
  }
}
