import type { ThreadMessage, ThreadRecord } from '../../messages';
import type { Services } from '../../shell/services';
import type { CallViewModel } from '../screen/call-view-model';
import { videoCallView } from '../views';
import { endedCalls, findActiveCall } from './active-call';
import { currentCall, endCurrentCall } from './current-call';

export interface NextCall {
  message: ThreadMessage;
  thread: ThreadRecord;
  earlier: CallViewModel;
}

/** What has arrived in a conversation may end the call that the user is in: a browser that crashed ends nothing, and they
 *  would wait for the others with the camera on. Answers the call that takes its place, for the caller to open. */
export function followCall(messages: ThreadMessage[], services: Services): NextCall | undefined {
  const { appState, messageController, serviceClock, viewService } = services;
  const ended = endedCalls(messages);
  if (!viewService.isBound(videoCallView)) {
    // It is still being opened.
    if (ended.includes(currentCall.id)) endCurrentCall(currentCall.id);
    return;
  }
  const call = viewService.getViewModel(videoCallView) as CallViewModel;
  const next = findActiveCall(messages, serviceClock, currentCall.start);
  const { thread } = call;
  const isReplaced = next && next.callId !== call.callId && next.shareId === thread.shareId && !call.isGathering;
  if (!isReplaced && !ended.includes(call.callId)) return;
  const isInFront = call.isInFront();
  const open = messageController.getThreadViewModel();
  // The user comes back to it there.
  if (open && isInFront && open.thread?.shareId === thread.shareId) open.scrolledToBottom = true;
  // Nobody is taken from what they do elsewhere: the conversation offers the new call.
  if (isReplaced && appState.isRunning && isInFront) return { message: next, thread, earlier: call };
  call.onEnded();
}
