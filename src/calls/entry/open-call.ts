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

export interface Call {
  message: ThreadMessage;
  thread: ThreadRecord;
  /** True for a call without video. Default: true if `message` says so, or if the call that this one replaces had no
   *  video. */
  isAudio?: boolean;
  /** Call that the user was in until now, and that this one replaces. */
  earlier?: CallViewModel;
}

/** Returns true if the call must not be opened. */
export function checkCurrentCall(callId: string | undefined, { dialogs, reports, viewService }: Services): boolean {
  if (!callId) {
    // All calls without an id would share one path in the database, so strangers would see each other.
    reports.trackError('A call has no id');
    void dialogs.showMessage(texts.problemJoiningVideoCall);
    return true;
  }
  if (!currentCall.id) return false;
  if (currentCall.id !== callId) void dialogs.showMessage(texts.currentlyJoinedInAnotherCall);
  else if (viewService.isBound(videoCallView))
    (viewService.getViewModel(videoCallView) as CallViewModel | undefined)?.maximizeCall();
  // Lets the user open the call again, because they may have gone back while it was loading.
  else if (latest?.message.callId === callId) return false;
  return true;
}

/** Call that was opened last. If the user goes back while a call is loading and opens it again, only the latest attempt
 *  continues. */
let latest: Call | undefined;

/** Opens the view of the call, and starts the call. */
export function openCall(call: Call, services: Services): void {
  const callId = call.message.callId!;
  latest = call;
  beginCurrentCall(call.message, services.user.id!);
  services.viewService.navigateToView(videoCallView, async () => {
    try {
      const create = await prepareViewModel(call, services);
      // Doesn't open the view if the doctor has ended the call while it was loading. If the user has opened the call
      // again, only that later attempt continues.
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

/** Reads the message that a notification has announced during a call. If the message starts a newer call while the user
 *  is looking at the old one, opens the newer call. Resolves with true if the old call is over, because it has ended or
 *  was replaced by the newer one. */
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

/** Runs while somebody is calling, so that the call starts quickly when the user accepts it. */
export async function prepareCall(): Promise<void> {
  const { database } = await fetchCall();
  // The first listener opens the connection, which stays open after the listener is removed.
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

/** Resolves with a function that creates the view model, which starts the call. */
async function prepareViewModel(
  { earlier, isAudio, message, thread }: Call,
  services: Services,
): Promise<() => CallViewModel> {
  const { callId, iceServers, useVP8, version } = message;
  // A call that replaces an audio call is an audio call as well, because the user has never agreed to use the camera.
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
