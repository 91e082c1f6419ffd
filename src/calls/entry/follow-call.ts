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

/** Closes the user's call if it is over, or returns a newer call that must open in its place. */
export function followCall(messages: ThreadMessage[], services: Services): NextCall | undefined {
  const { appState, messageController, serviceClock, viewService } = services;
  const ended = endedCalls(messages);
  if (!viewService.isBound(videoCallView)) {
    // Stops a call that is still being opened, because the doctor has already ended it.
    if (ended.includes(currentCall.id)) endCurrentCall(currentCall.id);
    return;
  }
  const call = viewService.getViewModel(videoCallView) as CallViewModel;
  const next = findActiveCall(messages, serviceClock, currentCall.start);
  const { thread } = call;
  // A doctor whose browser has crashed calls again without having ended the old call.
  const isReplaced = next && next.callId !== call.callId && next.shareId === thread.shareId && !call.isGathering;
  if (!isReplaced && !ended.includes(call.callId)) return;
  const isInFront = call.isInFront();
  const open = messageController.getThreadViewModel();
  // After the call, the user returns to this conversation, and should see its newest messages.
  if (open && isInFront && open.thread?.shareId === thread.shareId) open.scrolledToBottom = true;
  // The newer call opens by itself only if the user is looking at the old one. Otherwise the conversation offers it.
  if (isReplaced && appState.isRunning && isInFront) return { message: next, thread, earlier: call };
  call.onEnded();
}
