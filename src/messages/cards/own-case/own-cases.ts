import { parseDate } from '../../../localization';
import type { PatientThreadViewModel } from '../../conversation/patient-thread-view-model';
import type { PreparedMessage } from '../../model/prepared-message';
import type { ThreadMessage } from '../../model/thread-message';
import type { ThreadPart } from '../../model/thread-part';
import type { ThreadRecord } from '../../model/thread-record';

interface Members {
  proceedToCasePayment(): void;
}

declare module '../../conversation/patient-thread-view-model' {
  interface ThreadParts extends Members {}
}

const WAITING = 1;
const ID = 'request-sent';

/** Handles cases for the service's own doctors. A card below the case says that the service is looking for a doctor,
 *  until a doctor takes the case. */
export class OwnCases implements ThreadPart {
  readonly members: Members = {
    proceedToCasePayment: () => this.thread.trigger('openCasePayment', { thread: this.thread.thread! }),
  };

  constructor(private readonly thread: PatientThreadViewModel) {}

  onThread({ originalShare, requestStatus }: ThreadRecord): void {
    const card = this.thread.threadMessages.find(({ _id }) => _id === ID);
    if (!card) return;
    if (requestStatus !== WAITING) this.thread._removeMessage(card);
    else if (card.customD?.waitPaymentCase !== originalShare.waitPaymentCase)
      this.thread._refreshMessageUI(card, sentMessage(card.originalMessage.date, originalShare));
  }

  onFirstMessages(messages: ThreadMessage[]): void {
    const { isVemoraRequest, originalShare, requestStatus } = this.thread.thread!;
    if (!isVemoraRequest || requestStatus !== WAITING) return;
    const place = messages.findIndex((message) => message.isVemoraRequest);
    const date = parseDate(messages[place]?.date);
    if (!date) return;
    messages.splice(place + 1, 0, sentMessage(new Date(date.getTime() + 1000).toISOString(), originalShare));
  }

  onCard(card: PreparedMessage): void {
    if (card.originalMessage.requestTaken) card.messageTemplateId = 'case-taken-message-tpl';
  }
}

/** Returns the message that says that the case was sent. It exists only on this device, not on the service. */
const sentMessage = (
  date: string,
  { _id, waitPaymentCase }: Pick<ThreadRecord['originalShare'], '_id' | 'waitPaymentCase'>,
): ThreadMessage => ({
  _id: ID,
  shareId: _id!,
  date,
  requestSent: true,
  customMessageData: { messageTemplateId: 'case-sent-message-tpl', waitPaymentCase },
});
