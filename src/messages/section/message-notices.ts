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

/** Takes the news of messages: into the conversation that is open, into the list, and before the user's eyes. */
export class MessageNotices {
  #waiting?: ReturnType<typeof setTimeout>;
  /** the newest message that was announced, at first the opening of the page */
  #newest?: number;

  constructor(
    private readonly services: Pick<
      Services,
      'activeProfileService' | 'cacheService' | 'messageController' | 'moduleService' | 'page' | 'popupService'
    >,
    private readonly messageService: MessageDataService,
    private readonly reader: ThreadReader,
    private readonly openThread: OpenThread,
    /** Others may keep the notice away. */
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
      // The news comes only once. The list has it as well, and is read until it is there.
      this.services.cacheService.outdate('shares');
      await this.services.messageController.refresh(true);
      return;
    }
    // A conversation that only the page's own absence hides is there when the user comes back.
    if (!open?.isInFront()) this.#announce(thread, payload);
  }

  /** News that came while none reached the page: the doctor may be calling right now. The phone's own push has told of them. */
  takeMissed(threads: ThreadRecord[]): void {
    if (this.services.page.isNativeShell) return;
    // Not sooner: only an answer of the service has told what time it is.
    this.#newest ??= serviceNow() - performance.now();
    const announced = this.#newest;
    const [newest] = threads
      // What only this page keeps unread is no news.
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
    // Messages that come together get one notice.
    if (notice.cancelPopup || this.#waiting) return;
    this.#waiting = setTimeout(() => {
      this.#waiting = undefined;
      // A call that ends leads back to its conversation.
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
