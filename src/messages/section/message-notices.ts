import type { PushPayload } from '../../shell/notifications/payloads';
import { serviceNow } from '../../shell/requests/service-clock';
import type { Services } from '../../shell/services';
import { askScript } from '../../toolkit';
import type { MessageDataService } from '../data/message-data-service';
import { threadListItem } from '../list/thread-list-item';
import type { ThreadRecord } from '../model/thread-record';
import type { MessageEvents } from './message-events';
import type { Notice as Shown } from './module-names';
import type { OpenThread } from './open-thread';
import type { ThreadReader } from './thread-reader';

type Notice = MessageEvents['beforeNewMessagePopup'];

const NOTICE_DELAY = 200;

/** Processes push notifications about messages: updates the open conversation and the list, and shows a
 *  notification. */
export class MessageNotices {
  #waiting?: ReturnType<typeof setTimeout>;
  /** Time, in milliseconds, of the newest message that `#announce` has handled. `takeMissed` shows a notification only
   *  for a newer message, so that no message is announced twice. */
  #newest?: number;

  constructor(
    private readonly services: Pick<
      Services,
      'activeProfileService' | 'cacheService' | 'messageController' | 'moduleService' | 'page' | 'popupService'
    >,
    private readonly messageService: MessageDataService,
    private readonly reader: ThreadReader,
    private readonly openThread: OpenThread,
    /** Called before a notification is shown. Can set `cancelPopup` in `notice` to prevent the notification. */
    private readonly onNotice: (notice: Notice) => void,
  ) {}

  async take(payload: PushPayload): Promise<void> {
    const { lastSeenMessageDate, shareId, type } = payload;
    const open = this.openThread.of({ shareId });
    if (type === 'seenMessages') {
      open?._updateLatestSeenMessageDate(lastSeenMessageDate!);
      open?._updateLastSeenMessage();
      return;
    }
    if (!shareId) return;
    if (open?.isFollowed()) {
      const messagesData = await this.reader.read(open, { isAnswer: true });
      if (!open.isInFront()) this.#announce(open.thread!, payload, messagesData);
      return;
    }
    if (open) open.isBehind = true;
    const thread = await this.messageService.refreshThread(shareId).catch(() => undefined);
    if (!thread) {
      // Loads the whole list instead, because `refresh` tries again after a failure.
      this.services.cacheService.outdate('shares');
      await this.services.messageController.refresh(true);
      return;
    }
    // Shows no notification if the message's conversation is in front: the user sees the message there, at the latest
    // when they come back to this browser tab or to the application.
    if (!open?.isInFront()) this.#announce(thread, payload);
  }

  /** Shows a notification for a message whose push notification the page has missed. */
  takeMissed(threads: ThreadRecord[]): void {
    // The phone itself has already shown a notification.
    if (this.services.page.isNativeShell) return;
    // Only messages that are newer than `#newest` get a notification. At first, this is the time when the page was
    // opened, so that older messages aren't announced. It is set here and not in the constructor, because the
    // difference to the service's clock isn't known that early.
    this.#newest ??= serviceNow() - performance.now();
    const announced = this.#newest;
    const [newest] = threads
      // `associatedDoctor.unreadMessages` counts only messages that this page hasn't loaded yet.
      // `thread.unreadMessages` would be wrong here, because it also counts messages that this page has already loaded.
      // These were announced when they arrived.
      .filter(({ originalShare }) => originalShare.associatedDoctor?.unreadMessages)
      .filter((thread) => !thread.isThreadMuted && timeOf(thread) > announced)
      .sort((one, other) => timeOf(other) - timeOf(one));
    if (newest) this.#announce(newest, { type: 'message' });
  }

  #announce(thread: ThreadRecord, payload: PushPayload, messagesData?: Notice['messagesData']): void {
    this.#newest = Math.max(this.#newest ?? 0, timeOf(thread));
    if (payload.disableInAppPopup || thread.isThreadMuted) return;
    const notice = { thread, messagesData, isOpenedThread: Boolean(messagesData), cancelPopup: false };
    this.onNotice(notice);
    // Messages that arrive together get only one notification.
    if (notice.cancelPopup || this.#waiting) return;
    this.#waiting = setTimeout(() => {
      this.#waiting = undefined;
      // The user may have opened the conversation in the meantime, or returned to it after a call.
      if (this.openThread.of(thread)?.isInFront()) return;
      const { activeProfileService, messageController, moduleService, popupService } = this.services;
      const row =
        messageController.messagesViewModel?.rowOf(thread) ??
        threadListItem(thread, activeProfileService.hasFamilyMembers());
      Object.assign(row, { unreadMessages: 0, showUnreadMark: false });
      const shown: Shown = { threadModels: [row], thread };
      askScript(
        () => moduleService.getModuleByName('messages')?.showNotification(shown),
        () => popupService.show('#message-notification-popup', shown),
      );
    }, NOTICE_DELAY);
  }
}

const timeOf = ({ lastMessageDate }: ThreadRecord): number => lastMessageDate?.getTime() ?? 0;
