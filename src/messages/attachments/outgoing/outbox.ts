import type { ImageRecord } from '../../../documents';
import type { Services } from '../../../shell/services';
import { ObservableObject } from '../../../toolkit';
import { askToStay } from '../../ask-to-stay';
import type { PatientThreadViewModel } from '../../conversation/patient-thread-view-model';
import type { ThreadRecord } from '../../model/thread-record';
import type { MessageFields } from '../../rules/new-message-body';
import { OutgoingDocuments } from './outgoing-documents';

declare module '../../../shell/services' {
  interface Services {
    outbox: Outbox;
  }
}

export type OutboxServices = Pick<Services, 'imageService'>;

/** Documents that are being sent to conversations. Sending continues when the user leaves the conversation. */
export class Outbox extends ObservableObject {
  items: OutgoingDocuments[] = [];
  readonly #services: OutboxServices;

  constructor(services: OutboxServices) {
    super();
    this.#services = services;
  }

  of({ threadKey }: Pick<ThreadRecord, 'threadKey'>): OutgoingDocuments[] {
    return this.items.filter(({ conversation }) => conversation.thread!.threadKey === threadKey);
  }

  /** Adds a message with documents. `what` contains files that are being uploaded, or stored documents. `message`
   *  contains further fields of the message. */
  add(
    conversation: PatientThreadViewModel,
    what: File[] | ImageRecord[],
    message: MessageFields = {},
  ): OutgoingDocuments {
    const end = (images?: ImageRecord[]) => {
      // The conversation may show the sent message before the service's reply arrives. The documents are then already
      // removed from the outbox.
      if (!this.items.includes(item)) return;
      this.remove(item);
      if (images) conversation.onImagesAttached(images);
    };
    const item = new OutgoingDocuments(this.#services, conversation, what, message, end);
    this.items.push(item);
    // Makes the browser ask before it closes the page, because the files would be lost.
    globalThis.addEventListener?.('beforeunload', askToStay);
    return item;
  }

  /** Removes documents from the outbox if the conversation now shows the message that contains them. */
  settle(thread: Pick<ThreadRecord, 'threadKey'>, images: ImageRecord[]): void {
    for (const item of this.of(thread)) if (item.holds(images)) item.onArrived();
  }

  remove(item: OutgoingDocuments): void {
    this.items = this.items.filter((one) => one !== item);
    if (!this.items.length) globalThis.removeEventListener?.('beforeunload', askToStay);
  }
}
