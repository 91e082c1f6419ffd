/*
 * Connects a conversation with the outbox, the document pickers and the PDF screens. Uploads and
 * stored documents both enter the outbox through `#show`. An upload is listed as soon as its files
 * are known and sent once they are stored, while stored documents, including signed copies, are
 * sent straight away. When new cards arrive, `afterNew` clears the outbox entries whose message is
 * among them.
 */
import { type ImageRecord, type PickOptions, type UploadAction, uploadActions } from '../../documents';
import type { Services } from '../../shell/services';
import type { SheetAction } from '../../toolkit';
import type { PatientThreadViewModel } from '../conversation/patient-thread-view-model';
import type { PreparedMessage } from '../model/prepared-message';
import type { ThreadPart } from '../model/thread-part';
import { documentsToShow } from '../rules/documents-to-show';
import type { MessageFields } from '../rules/new-message-body';
import { AttachImageService, type AttachRequest } from './attach-image-service';
import type { OutgoingDocuments } from './outgoing/outgoing-documents';
import { sendFromDesktop } from './send-from-desktop';

/** Functions that a clinic's scripts can replace. */
interface Members {
  getFileUploadActions(): SheetAction[];
  onFileUploadAction(choice: { action: Partial<UploadAction> }): void;
  onAttachNewImage(press?: { uploadOptions?: PickOptions }): void;
  onAttachExistingImage(): void;
  onSendFromDesktop(): void;
}

declare module '../conversation/patient-thread-view-model' {
  interface ThreadParts extends Members {
    threadAttachImage: ThreadAttachImage;
  }
}

/** Sends documents to the conversation, and opens those that must be signed or reviewed. */
export class ThreadAttachImage implements ThreadPart {
  /**
   * The arrow functions keep `this` when a member is called on its own. Signatures differ from the
   * class's methods: the member `onAttachNewImage` takes an object that holds `uploadOptions`, the
   * method takes the options themselves.
   */
  readonly members: Members = {
    getFileUploadActions: uploadActions,
    onFileUploadAction: ({ action }) => this.onAttachNewImage({ mimeType: action.mimeType }),
    onAttachNewImage: ({ uploadOptions } = {}) => this.onAttachNewImage(uploadOptions),
    onAttachExistingImage: () => this.onAttachExistingImage(),
    onSendFromDesktop: () => this.onSendFromDesktop(),
  };

  constructor(
    readonly threadViewModel: PatientThreadViewModel,
    private readonly services: Services,
  ) {
    const { pdfService } = services;
    // The message with the signed copy carries the original's id in `signedDocumentId`, which ties
    // the two together.
    threadViewModel.bind('signDocumentEvent', ({ image }) =>
      pdfService.openSignDocument(
        image,
        (signed) => this.sendImages(signed, { customMessageData: { signedDocumentId: image._id } }),
        () => this.#isSigned(image),
      ),
    );
    threadViewModel.bind('reviewDocumentEvent', ({ image }) => pdfService.openReviewDocument(image));
  }

  /** Removes documents from the outbox if their message has arrived, although sending seemed to fail. */
  afterNew(cards: PreparedMessage[]): void {
    const { thread } = this.threadViewModel;
    // Cards from the other side are skipped. An own card clears an entry only if both have the
    // same document ids in the same order.
    for (const { images, isMine } of cards) if (isMine && images) this.services.outbox.settle(thread!, images);
  }

  onAttachExistingImage(): void {
    this.#request({ callback: (images) => this.sendImages(images) });
  }

  onAttachNewImage(uploadOptions?: PickOptions): void {
    this.#attachNew({ uploadOptions });
  }

  attachNewVideo(): void {
    this.#attachNew({ shouldAttachVideo: true });
  }

  /** Sends documents that are already stored. */
  sendImages(images: ImageRecord[], message: MessageFields = {}): void {
    // Not awaited: if the message isn't accepted, the outbox entry shows this with its state
    // `failed`.
    void this.#show(images, message).send(images);
  }

  /** Resolves with whether the document is already signed. The patient may have done that on another device. */
  async #isSigned({ _id }: ImageRecord): Promise<boolean> {
    const { thread } = this.threadViewModel;
    await this.services.messageController.refreshThreadView(thread!.shareId!);
    // Read after the refresh, because cards taken before it could miss a signature made elsewhere.
    const { threadMessages } = this.threadViewModel;
    const documents = threadMessages.flatMap((card) => documentsToShow(card, threadMessages));
    // Also true if the conversation no longer shows the document at all.
    return !documents.some((document) => document._id === _id && document.docPdfData?.waitingSign);
  }

  onSendFromDesktop(): void {
    sendFromDesktop(this.services, this.threadViewModel.thread!.otherParticipant, { keepCurrentView: true });
  }

  /** Uploads new files and sends them. The conversation shows them immediately. */
  #attachNew(imageOptions: NonNullable<AttachRequest['imageOptions']>): void {
    // Stays undefined until `onStart` delivers the files. Before that, progress, result and
    // failure have no entry to act on and are ignored.
    let outgoing: OutgoingDocuments | undefined;
    // The handlers come after the spread, so they win over options of the same name.
    const uploadOptions = {
      ...imageOptions.uploadOptions,
      hideLoading: true,
      onStart: (files: File[]) => {
        outgoing = this.#show(files);
      },
      onProgress: (part: number) => {
        if (outgoing) outgoing.progress = part;
      },
    };
    // After a failed upload the entry has no stored documents, so trying again uploads the files
    // once more.
    this.#request({
      isNewImage: true,
      imageOptions: { ...imageOptions, uploadOptions },
      callback: (images) => void outgoing?.send(images),
    }).catch(() => outgoing?.fail());
  }

  #show(what: File[] | ImageRecord[], message?: MessageFields): OutgoingDocuments {
    this.threadViewModel.scrolledToBottom = true;
    return this.services.outbox.add(this.threadViewModel, what, message);
  }

  /**
   * The empty `attachedImages` makes the callback receive just the new documents: two uploads give
   * a list of two.
   */
  #request(request: Omit<AttachRequest, 'attachedImages' | 'otherParticipant'>): Promise<void> {
    const { otherParticipant } = this.threadViewModel.thread!;
    return new AttachImageService(this.services).attachImageRequest({
      ...request,
      attachedImages: [],
      otherParticipant,
    });
  }
}
