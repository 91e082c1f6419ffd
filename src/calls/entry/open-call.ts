import { texts } from '../../localization';
import type { ThreadMessage, ThreadRecord } from '../../messages';
import type { PushPayload } from '../../shell/notifications/payloads';
import type { Services } from '../../shell/services';
import type { CallViewModel } from '../screen/call-view-model';
import { videoCallView } from '../views';
import { beginCurrentCall, currentCall, endCurrentCall } from './current-call';
import { followCall } from './follow-call';
import { lookForEnd } from './look-for-end';
import { readCall } from './read-call';
import { saveMessageConnected } from './save-message-connected';

interface Call {
  message: ThreadMessage;
  thread: ThreadRecord;
  /** missing: as the message says */
  isAudio?: boolean;
  /** the one that the user was in, and whose place it takes */
  earlier?: CallViewModel;
}

/** Answers whether the call must not be opened. Whoever is in that same one is brought back to it; else they read why
 *  not. */
export function checkCurrentCall(callId: string | undefined, { dialogs, reports, viewService }: Services): boolean {
  if (!callId) {
    // All calls without a name have one place to meet, and strangers would see each other there.
    reports.trackError('A call has no id');
    void dialogs.showMessage(texts.problemJoiningVideoCall);
    return true;
  }
  if (!currentCall.id) return false;
  if (currentCall.id !== callId) void dialogs.showMessage(texts.currentlyJoinedInAnotherCall);
  else if (viewService.isBound(videoCallView))
    (viewService.getViewModel(videoCallView) as CallViewModel | undefined)?.maximizeCall();
  // It was left before it was there.
  else if (latest?.message.callId === callId) return false;
  return true;
}

/** The code of calls may take a while to come, and whoever went back meanwhile may try again. */
let latest: Call | undefined;

/** Shows the call and begins it. */
export function openCall(call: Call, services: Services): void {
  const callId = call.message.callId!;
  latest = call;
  beginCurrentCall(call.message, services.user.id!);
  services.viewService.navigateToView(videoCallView, async () => {
    try {
      const create = await prepareViewModel(call, services);
      // The doctor has ended it, or another try has taken its place.
      if (currentCall.id !== callId || latest !== call) return;
      const viewModel = create();
      viewModel.bind('videoConnectionEstablished', () => saveMessageConnected(call.message, call.thread, services));
      const stopLooking = lookForEnd(viewModel, services, (next) => openCall(next, services));
      viewModel.bind('callClosed', stopLooking);
      viewModel.onNews = (payload) => closeEndedCall(payload, viewModel, services);
      return viewModel;
    } catch (error) {
      if (latest === call) endCurrentCall(callId);
      throw error;
    }
  });
}

/** The doctor ends a call with a message. Its conversation may not be open to read it, or can't. Answers whether it was such
 *  a message, or one of a new call in its place. */
export async function closeEndedCall(payload: PushPayload, call: CallViewModel, services: Services): Promise<boolean> {
  if (!payload.messageId || call.thread.shareId !== payload.shareId) return false;
  try {
    const { originalMessage } = await readCall(payload, services);
    const next = followCall([originalMessage], services);
    if (next) openCall(next, services);
    return Boolean(next) || call.callClosed;
  } catch (error) {
    services.reports.trackError(error);
    call.isBehind = true;
    return false;
  }
}

/** Somebody calls: when the user answers, the code of calls and the line to their database are there. */
export async function prepareCall(): Promise<void> {
  const { database } = await fetchCall();
  // The line opens with the first listener, and stays.
  database.onConnection(() => {})();
}

async function fetchCall() {
  const [{ VideoCallViewModel }, { openRealtimeDatabase }] = await Promise.all([
    import('../screen/video-call-view-model'),
    import('../../platform/realtime-database'),
    videoCallView.screen(),
  ]);
  return { VideoCallViewModel, database: await openRealtimeDatabase() };
}

/** Answers the function that makes the call, and with it begins it. */
async function prepareViewModel(
  { earlier, isAudio, message, thread }: Call,
  services: Services,
): Promise<() => CallViewModel> {
  const { callId, iceServers, useVP8, version } = message;
  // Nobody is asked for their camera who has answered with sound only.
  const isAudioCall = isAudio ?? Boolean(message.isAudioCall || earlier?.isAudioCall);
  const facts = { callId: callId!, earlier, isAudioCall, thread };
  const { groupChatDetails } = thread;
  if (groupChatDetails) {
    const { prepareGroupCall } = await import('../group/group-call');
    return prepareGroupCall({ ...facts, groupChatDetails }, services);
  }
  const { VideoCallViewModel, database } = await fetchCall();
  return () => new VideoCallViewModel(services, { ...facts, iceServers, useVP8, version, database });
}
