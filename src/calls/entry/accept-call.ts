import { texts } from '../../localization';
import type { ThreadMessage, ThreadRecord } from '../../messages';
import type { PushPayload } from '../../shell/notifications/payloads';
import type { Services } from '../../shell/services';
import { findActiveCall } from './active-call';
import { beginCurrentCall, endCurrentCall } from './current-call';
import { checkCurrentCall, openCall } from './open-call';
import { readCall } from './read-call';

/** What the conversation has had since says so. Without an answer nobody is kept from the doctor. */
async function isOver({ _id, callId }: ThreadMessage, thread: ThreadRecord, services: Services): Promise<boolean> {
  const { messageService } = services.messageController;
  const news = await messageService.getNewThreadMessages(thread).catch(() => []);
  // The call stands before them. Older ones that only this device lacks were read on another one.
  const received = news.filter(({ isOutgoing }) => !isOutgoing).reverse();
  messageService.keepUnread(thread, received.slice(0, thread.unreadMessages));
  const messages = messageService.getCachedThreadMessages(thread) ?? [];
  if (!messages.some((message) => message._id === _id)) return false;
  return findActiveCall(messages, services.serviceClock)?.callId !== callId;
}

/** The user has taken the call in a notification. It may be over by now: then they find the conversation, or read so over
 *  what they were doing. */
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
    if (await isOver(message, thread, services)) {
      if (moduleService.getModuleByName('messages')?.hasRoom()) await services.messageController.openThread(thread);
      else void dialogs.showMessage(message.isAudioCall ? texts.audioCallEnded : texts.callEnded);
      return;
    }
    const isThirdParty = await user.getFeatureFlag('useThirdPartyForSingleCalls');
    if (checkCurrentCall(message.callId, services)) return;
    if (isThirdParty) await joinRoom(message, services);
    else openCall({ message, thread }, services);
  } catch (error) {
    void dialogs.showMessage(error);
  } finally {
    app.hideLoading();
  }
}

async function joinRoom(message: ThreadMessage, { moduleService, profileService, user }: Services): Promise<void> {
  const profile = await profileService.profile();
  const room = moduleService.getModuleByName('third-party-video')!;
  beginCurrentCall(message, user.id!);
  // Until the room is left; one that never opens is no call.
  room.joinCustomCall(message, profile).then(
    (isJoined) => !isJoined && endCurrentCall(message.callId!),
    (error) => {
      console.error(error);
      endCurrentCall(message.callId!);
    },
  );
}
