import type { Share } from '../../doctors';
import { texts } from '../../localization';
import type { Services } from '../../shell/services';
import { RawService } from '../../toolkit';
import type { GroupChat } from '../model/group-chat';

declare module '../../shell/services' {
  interface Services {
    groupChatManage: GroupChatManager;
  }
}

interface MuteReply {
  _id?: string;
  shareId?: string;
  groupChat?: GroupChat;
}

/** Actions of the patient in a group. Each one asks for a confirmation first. */
export class GroupChatManager extends RawService {
  constructor(
    private readonly services: Pick<
      Services,
      'app' | 'dialogs' | 'messageController' | 'recordSender' | 'reports' | 'requests' | 'shareService'
    >,
  ) {
    super();
  }

  /** Mutes or unmutes the group. Resolves with the changed group, or with null if nothing has changed. */
  async toggleMute({ _id }: Pick<Share, '_id'>, isMuted: boolean): Promise<GroupChat | null> {
    const { dialogs, messageController, recordSender, reports, requests, shareService } = this.services;
    const isConfirmed = await dialogs.showConfirmWithOptions({
      message: isMuted ? texts.confirmMuteChat : texts.confirmUnmuteChat,
      confirmButtons: isMuted ? texts.confirmMuteButtons : texts.confirmUnmuteButtons,
      title: texts.confirm,
    });
    if (!isConfirmed) return null;
    const muting = recordSender.change<MuteReply>({
      about: _id!,
      what: { isMuted },
      send: () => requests.postJSON('groupChat/toggleMute', { threadId: _id, isMuted }),
      find: async () => {
        const share = await shareService.readShare(_id!);
        return Boolean(share.groupChat?.isMutedChat) === isMuted ? share : undefined;
      },
    });
    const reply = await this.#work(muting);
    if (!reply?.groupChat) return null;
    // The reply contains everything that the screen shows, so the conversation is updated in the background.
    messageController
      .refreshThreadView(reply.shareId ?? reply._id!, { forceRefreshThread: true })
      .catch((error) => reports.trackError(error));
    return reply.groupChat;
  }

  /** Resolves with whether the user has left the group. */
  async leaveGroupChat(share: Pick<Share, '_id'>): Promise<boolean> {
    const { dialogs, messageController } = this.services;
    if (!(await dialogs.showConfirm(texts.leaveChatConfirmation))) return false;
    const remove = async () => {
      await messageController.messageService.removeThread(share);
      return true;
    };
    return Boolean(await this.#work(remove()));
  }

  /** Shows a loading indicator until the request is finished. If the request fails, an error message is shown, and the
   *  result is undefined. */
  async #work<Reply>(work: Promise<Reply>): Promise<Reply | undefined> {
    const { app, dialogs } = this.services;
    app.showLoading();
    try {
      return await work;
    } catch (error) {
      void dialogs.showMessage(error);
    } finally {
      app.hideLoading();
    }
  }
}
