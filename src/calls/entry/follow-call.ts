import type { ThreadMessage } from '../../messages';
import type { Services } from '../../shell/services';
import type { CallViewModel } from '../screen/call-view-model';
import { videoCallView } from '../views';
import { endedCalls, findActiveCall } from './active-call';
import { currentCall, endCurrentCall } from './current-call';
import { openCall } from './open-call';

/** What has arrived in a conversation may end the call that the user is in, or begin the one that takes its place: a
 *  browser that crashed ends nothing. Otherwise they would wait for the others with the camera on. Answers whether it was
 *  so. */
export function followCall(messages: ThreadMessage[], services: Services): boolean {
  const { appState, messageController, serviceClock, viewService } = services;
  const ended = endedCalls(messages);
  if (!viewService.isBound(videoCallView)) {
    // It is still being opened.
    if (ended.includes(currentCall.id)) endCurrentCall(currentCall.id);
    return false;
  }
  const call = viewService.getViewModel(videoCallView) as CallViewModel;
  const next = findActiveCall(messages, serviceClock);
  const { thread } = call;
  const isReplaced = next && next.callId !== call.callId && next.shareId === thread.shareId && !call.isGathering;
  if (!isReplaced && !ended.includes(call.callId)) return false;
  const isInFront = call.isInFront();
  const open = messageController.getThreadViewModel();
  // The user comes back to it there.
  if (open && isInFront && open.thread?.shareId === thread.shareId) open.scrolledToBottom = true;
  // Nobody is taken from what they do elsewhere: the conversation offers the new call.
  if (isReplaced && appState.isRunning && isInFront) openCall({ message: next, thread, earlier: call }, services);
  else call.onEnded();
  return true;
}
