import { texts } from '../../localization';
import { RequestError } from '../../shell/requests/request-error';
import type { Services } from '../../shell/services';
import type { PatientThreadViewModel } from '../conversation/patient-thread-view-model';
import type { MessageDataService } from '../data/message-data-service';
import type { PreparedMessage } from '../model/prepared-message';
import type { ThreadMessage } from '../model/thread-message';
import type { MessageData } from '../rules/new-message-body';
import type { MessageEvents } from './message-events';
import type { OpenThread } from './open-thread';
import type { ThreadReader } from './thread-reader';

type Needs = Pick<Services, 'casePayments' | 'dialogs' | 'imageService' | 'loadingTool' | 'reports' | 'requests'>;
type SentFrom = MessageEvents['messageSent'];

/** Sends messages with their pictures and payments, and changes messages that were already sent. */
export class MessageSender {
  constructor(
    private readonly services: Needs,
    private readonly messageService: MessageDataService,
    private readonly reader: ThreadReader,
    private readonly openThread: OpenThread,
    private readonly onSent: (sentFrom: SentFrom) => void,
  ) {}

  /** Sends a message from an open conversation. Resolves with whether that worked. If not, an error message is
   *  shown. */
  async sendTyped(viewModel: PatientThreadViewModel, data: MessageData): Promise<boolean> {
    // `sends` counts the messages that are being sent. While there are any, the send button shows a spinner. Messages
    // with documents (`data.images`) aren't counted, because each document shows its own progress.
    const sends = data.images?.length ? 0 : 1;
    viewModel.sends += sends;
    try {
      await this.sendFromThread(data, true);
      return true;
    } catch (error) {
      const isGone = await this.reader.checkGone(viewModel, error);
      void this.services.dialogs.showMessage(isGone ? viewModel.otherDeletedThreadText : error, undefined, {
        // The title contains the name of the conversation, because the user may have opened another one in the
        // meantime.
        title: `${texts.notSent}: ${viewModel.thread!.otherName}`,
        needsTitle: true,
      });
      // If the message has arrived despite the error, `read` removes its text from the text box.
      const open = this.openThread.of(viewModel.thread!);
      if (open && !isGone) void this.reader.read(open);
      return false;
    } finally {
      viewModel.sends -= sends;
    }
  }

  /** Sends a message. Rejects if that fails, and the caller shows the error. `isShown` means that the caller also shows
   *  the progress. */
  async send(data: MessageData, sentFrom: SentFrom, isShown = false): Promise<ThreadMessage> {
    if (!data.allowEmptyText && !data.messageText && !data.images?.length)
      throw new RequestError(texts.emptyMessage, 400);
    const { casePayments, imageService, loadingTool } = this.services;
    const payment = data.isPaymentOrder ? casePayments.prepare(data) : undefined;
    const sending = this.messageService.addNewMessage(data);
    sending.catch(() => payment?.cancel());
    const message = await (isShown ? sending : loadingTool.guardSlowSave(sending, texts.sending));
    if (data.images?.length) imageService.markImagesSent(data.images);
    void payment?.start(message.shareId);
    this.onSent(sentFrom);
    return message;
  }

  async sendFromThread(data: MessageData, isShown: boolean): Promise<ThreadMessage> {
    const message = await this.send(data, { sentFromThread: true }, isShown);
    // A new conversation gets its id with the first message. The open view model doesn't have this id yet, so the
    // recipient is used to find the view model.
    const open = this.openThread.of(message) ?? this.openThread.of(data.otherParticipant);
    open?.newMessageSaved(message, data.messageText);
    const updating = this.messageService.getThread(message).then((thread) => {
      if (thread && open?.isInitialized()) open.setThread(thread);
    });
    // Only the first message of a new conversation waits for the update, because the second message needs the
    // conversation's new id.
    if (!data.otherParticipant.shareId) await updating;
    return message;
  }

  /** Changes a stored message (optimistic update). Resolves with false if the service hasn't stored the change. */
  async change(
    { originalMessage }: Pick<PreparedMessage, 'originalMessage'>,
    messageUpdate: Partial<ThreadMessage>,
    viewModel = this.openThread.of(originalMessage),
  ): Promise<boolean> {
    const { reports, requests } = this.services;
    const { _id } = originalMessage;
    const changed = this.messageService.updateCachedMessage(originalMessage, messageUpdate);
    viewModel?._refreshMessageUI({ _id }, changed ?? { ...originalMessage, ...messageUpdate });
    try {
      await requests.ajax('updateMessage', { method: 'PUT', body: { messageId: _id, messageUpdate } });
      return true;
    } catch (error) {
      // Only the names of the changed fields are reported, because their values are health data.
      reports.trackError(`cannot update message ${_id}: ${Object.keys(messageUpdate)}: ${error}`);
      return false;
    }
  }
}
