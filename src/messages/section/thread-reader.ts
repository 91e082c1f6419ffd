import { texts } from '../../localization';
import { wait } from '../../shell/helpers/wait';
import { RequestError } from '../../shell/requests/request-error';
import type { Services } from '../../shell/services';
import type { PatientThreadViewModel } from '../conversation/patient-thread-view-model';
import type { MessageDataService } from '../data/message-data-service';
import type { PreparedMessage } from '../model/prepared-message';

const RETRY_AFTER = 1000;

/** Brings an open conversation up to date, for as long as that takes. */
export class ThreadReader {
  constructor(
    private readonly services: Pick<Services, 'dialogs' | 'reports' | 'user' | 'viewService'>,
    private readonly messageService: MessageDataService,
  ) {}

  /** Answers the cards that are new; nothing when the conversation was left. `isAnswer`: the other side has written. */
  async read(
    viewModel: PatientThreadViewModel,
    { isAnswer = false } = {},
  ): Promise<{ appendedMessages: PreparedMessage[] } | undefined> {
    for (let isRetry = false; isOpen(viewModel); isRetry = true) {
      const thread = viewModel.thread!;
      if (!thread.shareId) {
        viewModel.loadMessages([]);
        viewModel.onRead(thread);
        return;
      }
      if (!isRetry) viewModel.showLoadingMessages({ inlineLoader: isAnswer });
      try {
        const [fresh, messages] = await Promise.all([
          this.messageService.refreshThread(thread.shareId),
          this.messageService.getNewThreadMessages(thread),
        ]);
        if (!isOpen(viewModel)) return;
        if (viewModel.isInFront()) this.messageService.updateThreadRead(fresh);
        viewModel.setInternetConnected(true);
        viewModel.setThread(fresh, { isInFront: viewModel.isInFront() });
        viewModel.hideLoadingMessages();
        const appendedMessages = viewModel.hasMessages()
          ? viewModel.appendMessages(messages)
          : (viewModel.loadMessages(messages)?.appended ?? []);
        viewModel.onRead(fresh);
        return { appendedMessages };
      } catch (error) {
        viewModel.hideLoadingMessages();
        if (!this.#canGoOn(error)) return;
        viewModel.setInternetConnected(false);
        await wait(RETRY_AFTER);
      }
    }
  }

  #canGoOn(error: unknown): boolean {
    const { dialogs, reports, user } = this.services;
    if (error instanceof RequestError && error.message === texts.sessionExpiredError) {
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

/** A view model that was let go is read no more. */
const isOpen = (viewModel: PatientThreadViewModel): boolean => viewModel.isInitialized();
