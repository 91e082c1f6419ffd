import { texts } from '../../localization';
import type { ThreadMessage, ThreadRecord } from '../../messages';
import type { PushPayload } from '../../shell/notifications/payloads';
import type { Services } from '../../shell/services';
import { findActiveCall } from './active-call';
import { beginCurrentCall, endCurrentCall } from './current-call';
import { type Call, checkCurrentCall, openCall } from './open-call';
import { readCall } from './read-call';
import { saveMessageConnected } from './save-message-connected';

/** Resolves with the newest call, because the doctor may have called again after the notification. */
async function findCall(
  accepted: ThreadMessage,
  thread: ThreadRecord,
  services: Services,
): Promise<ThreadMessage | undefined> {
  const { messageService } = services.messageController;
  const news = await messageService.getNewThreadMessages(thread).catch(() => []);
  // Keeps the new messages unread, because the call will hide the conversation that contains them.
  messageService.keepUnread(thread, news);
  const messages = messageService.getCachedThreadMessages(thread) ?? news;
  return findActiveCall([accepted, ...messages], services.serviceClock, Date.parse(accepted.date));
}

/** Joins a call that the user has accepted in a notification. */
export async function acceptVideoCallMessage(
  payload: Pick<PushPayload, 'messageId' | 'shareId'>,
  services: Services,
): Promise<void> {
  const { app, dialogs, featureParts, moduleService, user } = services;
  app.showLoading();
  try {
    await featureParts.ready('messages');
    const { dbThread, originalMessage: message } = await readCall(payload, services);
    const thread = services.messageController.messageService.addDbThread(dbThread);
    const call = await findCall(message, thread, services);
    if (!call) {
      // The call is over. Its conversation opens only if that doesn't interrupt the user.
      if (moduleService.getModuleByName('messages')?.hasRoom()) await services.messageController.openThread(thread);
      else void dialogs.showMessage(message.isAudioCall ? texts.audioCallEnded : texts.callEnded);
      return;
    }
    const isThirdParty = await user.getFeatureFlag('useThirdPartyForSingleCalls');
    if (checkCurrentCall(call.callId, services)) return;
    // If the user has accepted an audio call, the camera stays off even if the doctor has called again with video.
    const isAudio = message.isAudioCall || call.isAudioCall;
    const accepted = { message: call, thread, isAudio };
    if (isThirdParty) await joinRoom(accepted, services);
    else openCall(accepted, services);
  } catch (error) {
    void dialogs.showMessage(error);
  } finally {
    app.hideLoading();
  }
}

async function joinRoom({ message, thread, isAudio }: Call, services: Services): Promise<void> {
  const { moduleService, profileService, user } = services;
  const profile = await profileService.profile();
  const room = moduleService.getModuleByName('third-party-video')!;
  beginCurrentCall(message, user.id!);
  // `room` ends the current call when the user leaves. If the user couldn't enter, the call has to be ended here.
  room.joinCustomCall(message, profile, isAudio).then(
    (isJoined) => {
      if (isJoined) saveMessageConnected(message, thread, services);
      else endCurrentCall(message.callId!);
    },
    (error) => {
      console.error(error);
      endCurrentCall(message.callId!);
    },
  );
}
