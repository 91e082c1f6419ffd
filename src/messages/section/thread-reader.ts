import { Backoff } from '../../shell/helpers/backoff';
import { goneElsewhere } from '../../shell/lifecycle/gone-elsewhere';
import { isDenied, isSignedOut, RequestError } from '../../shell/requests/request-error';
import type { Services } from '../../shell/services';
import type { PatientThreadViewModel } from '../conversation/patient-thread-view-model';
import type { MessageDataService } from '../data/message-data-service';
import type { PreparedMessage } from '../model/prepared-message';
import type { ThreadMessage } from '../model/thread-message';

type Read = Promise<{ appendedMessages: PreparedMessage[] } | undefined>;

/** Loads the new messages of an open conversation. After a failure, it tries again until the messages are loaded. */
export class ThreadReader {
  /** Planned retries after a failure. `read` returns the planned retry instead of sending another request. */
  readonly #retries = new WeakMap<PatientThreadViewModel, Read>();
  readonly #pauses = new WeakMap<PatientThreadViewModel, Backoff>();

  constructor(
    private readonly services: Pick<
      Services,
      'activeProfileService' | 'dialogs' | 'pageLife' | 'reports' | 'user' | 'viewService'
    >,
    private readonly messageService: MessageDataService,
  ) {}

  /** Loads new messages, and resolves with their cards. `isAnswer` means that the other side has written. */
  async read(viewModel: PatientThreadViewModel, { isAnswer = false, isRetry = false } = {}): Read {
    if (!isOpen(viewModel) || viewModel.isGone) return;
    const retry = this.#retries.get(viewModel);
    if (retry) return retry;
    const thread = viewModel.thread!;
    if (!thread.shareId) {
      viewModel.loadMessages([]);
      viewModel.onRead();
      return;
    }
    if (!isRetry) viewModel.showLoadingMessages({ inlineLoader: isAnswer });
    viewModel.isBehind = false;
    try {
      // Both requests must succeed. If one of them fails, the next attempt loads the same messages again.
      const [fresh, messages] = await Promise.all([
        this.messageService.threadService.refreshThread(thread.shareId),
        this.messageService.getNewThreadMessages(thread, viewModel.readUntil),
      ]);
      this.#pauses.delete(viewModel);
      const isInFront = isOpen(viewModel) && viewModel.isInFront();
      if (isInFront) {
        // The messages are marked as seen first, so that the list never shows them as unread.
        this.messageService.markSeen(fresh, messages.at(-1)?.date);
        this.messageService.updateThreadRead(fresh);
        this.messageService.takeThread(fresh);
      } else this.messageService.keepUnread(thread, messages);
      if (!isOpen(viewModel)) return;
      viewModel.isBehind ||= !isInFront;
      viewModel.setInternetConnected(true);
      viewModel.setThread(fresh);
      viewModel.hideLoadingMessages();
      this.messageService.markShown(messages);
      const appendedMessages = show(viewModel, messages);
      viewModel.onRead();
      return { appendedMessages };
    } catch (error) {
      viewModel.hideLoadingMessages();
      if (this.#canGoOn(error)) return this.#tryAgain(viewModel, error);
    }
  }

  /** Resolves with whether the conversation was deleted on another device. A deleted conversation stays open with its
   *  unsent text until the user leaves it. */
  async checkGone(viewModel: PatientThreadViewModel, error: unknown): Promise<boolean> {
    const hasThread = () => this.messageService.hasThread(viewModel.thread!);
    if (!viewModel.isGone && isDenied(error))
      viewModel.isGone = Boolean(await goneElsewhere(error, hasThread, this.services));
    return viewModel.isGone;
  }

  #tryAgain(viewModel: PatientThreadViewModel, error: unknown): Read {
    const known = this.#retries.get(viewModel);
    if (known) return known;
    const retry = this.#pause(viewModel, error).then(() => {
      this.#retries.delete(viewModel);
      // The service counts loaded messages as seen. If the user can't see the conversation now, its messages are loaded
      // when it is opened next.
      viewModel.isBehind = !viewModel.isFollowed();
      if (!viewModel.isBehind) return this.read(viewModel, { isRetry: true });
    });
    this.#retries.set(viewModel, retry);
    return retry;
  }

  async #pause(viewModel: PatientThreadViewModel, error: unknown): Promise<void> {
    if (await this.checkGone(viewModel, error)) return;
    viewModel.setInternetConnected(false);
    const pause = this.#pauses.get(viewModel) ?? new Backoff();
    this.#pauses.set(viewModel, pause);
    await pause.wait();
  }

  #canGoOn(error: unknown): boolean {
    const { dialogs, reports, user } = this.services;
    if (isSignedOut(error)) {
      void dialogs.showMessage(error);
      return false;
    }
    if (!(error instanceof RequestError))
      reports.trackError(
        `Error reading thread and messages for user: ${user.id} - ${error}, Error stack: ${(error as Error)?.stack}`,
      );
    return true;
  }
}

/** Returns false after the conversation was closed. Its view model then gets no more messages. */
const isOpen = (viewModel: PatientThreadViewModel): boolean => viewModel.isInitialized();

function show(viewModel: PatientThreadViewModel, messages: ThreadMessage[]): PreparedMessage[] {
  const newest = messages.at(-1);
  if (newest) viewModel.readUntil = new Date(newest.date);
  const isContinued = viewModel.threadLoaded && !viewModel.checkAllRead(messages);
  return isContinued ? viewModel.appendMessages(messages) : (viewModel.loadMessages(messages)?.appended ?? []);
}
