/*
 * Turns a doctor's request for a video into a card with an upload button, and marks requests as
 * answered once a video is sent. There are two ways to that mark: `onImagesAttached` handles a
 * video attached here and updates the messages through the message controller, while `beforeNew`
 * notices an outgoing video among new messages and changes only the cache and the cards. Both
 * cover all the requests that `#requests` finds in the thread.
 */
import { type ImageRecord, isVideoImg } from '../../../documents';
import { texts } from '../../../localization';
import type { Services } from '../../../shell/services';
import { plainCopy } from '../../../toolkit';
import type { PatientThreadViewModel } from '../../conversation/patient-thread-view-model';
import type { PreparedMessage } from '../../model/prepared-message';
import type { ThreadMessage } from '../../model/thread-message';
import type { ThreadPart } from '../../model/thread-part';

const VIDEO_REQUEST = 'VideoRequestMessage';
const ANSWERED = { customMessageData: { videoResponseSent: true } };

interface Members {
  onUploadVideoClick(): void;
}

declare module '../../conversation/patient-thread-view-model' {
  interface ThreadParts extends Members {}
}

/** Doctor's requests for a video, for example to see how the patient walks. */
export class VideoRequests implements ThreadPart {
  readonly members: Members = {
    onUploadVideoClick: () => this.thread.threadAttachImage.attachNewVideo(),
  };

  constructor(
    private readonly thread: PatientThreadViewModel,
    private readonly services: Pick<Services, 'reports'>,
  ) {}

  onCard(card: PreparedMessage): void {
    // The system message type decides, so other messages keep their text and template.
    if (card.originalMessage.systemMessageType !== VIDEO_REQUEST) return;
    card.text = texts.sendVideoLabel;
    card.messageTemplateId = 'video-request-message-tpl';
  }

  beforeNew(messages: ThreadMessage[]): void {
    // One outgoing message with a video is enough. Photos alone, or a video from the doctor, leave
    // the requests open.
    if (!messages.some(({ images, isOutgoing }) => isOutgoing && images?.some(isVideoImg))) return;
    // If another device has sent the video, the service doesn't tell this device that the requests are answered.
    for (const card of this.#requests) {
      const answered = { ...plainCopy(card.originalMessage), ...ANSWERED };
      this.thread.messageService.updateCachedMessage(answered, ANSWERED);
      this.thread._refreshMessageUI(card, answered);
    }
  }

  /** Marks all requests as answered: one video is enough for all of them. */
  async onImagesAttached(images: ImageRecord[]): Promise<void> {
    // For example, two photos change nothing, but a photo and a video together answer the
    // requests.
    if (!images.some(isVideoImg)) return;
    try {
      const controller = this.thread.getMessageController();
      // The updates run side by side. If one fails, the error is reported and the others aren't
      // cancelled.
      await Promise.all(this.#requests.map((card) => controller.updateThreadMessage(card, ANSWERED, this.thread)));
    } catch (error) {
      this.services.reports.trackError(error);
    }
  }

  /**
   * Filtered anew at each use, so it follows the current messages. Requests that are answered
   * already are included.
   */
  get #requests(): PreparedMessage[] {
    return this.thread.threadMessages.filter(
      ({ originalMessage }) => originalMessage.systemMessageType === VIDEO_REQUEST,
    );
  }
}
