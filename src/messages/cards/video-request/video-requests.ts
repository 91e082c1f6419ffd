import { type ImageRecord, isVideoImg } from '../../../documents';
import { texts } from '../../../localization';
import type { Services } from '../../../shell/services';
import type { PatientThreadViewModel } from '../../conversation/patient-thread-view-model';
import type { PreparedMessage } from '../../model/prepared-message';
import type { ThreadPart } from '../../model/thread-part';

const VIDEO_REQUEST = 'VideoRequestMessage';

interface Members {
  onUploadVideoClick(): void;
}

declare module '../../conversation/patient-thread-view-model' {
  interface ThreadParts extends Members {}
}

/** A doctor wants to see how the patient walks, or hear a cough. */
export class VideoRequests implements ThreadPart {
  readonly members: Members = {
    onUploadVideoClick: () => this.thread.threadAttachImage.attachNewVideo(),
  };

  constructor(
    private readonly thread: PatientThreadViewModel,
    private readonly services: Pick<Services, 'reports'>,
  ) {}

  onCard(card: PreparedMessage): void {
    if (card.originalMessage.systemMessageType !== VIDEO_REQUEST) return;
    card.text = texts.sendVideoLabel;
    card.messageTemplateId = 'video-request-message-tpl';
  }

  /** One video answers all requests. */
  async onImagesAttached(images: ImageRecord[]): Promise<void> {
    if (!images.some(isVideoImg)) return;
    try {
      const requests = this.thread.threadMessages.filter(
        ({ originalMessage }) => originalMessage.systemMessageType === VIDEO_REQUEST,
      );
      const answered = { customMessageData: { videoResponseSent: true } };
      const controller = this.thread.getMessageController();
      await Promise.all(requests.map((card) => controller.updateThreadMessage(card, answered, this.thread)));
    } catch (error) {
      this.services.reports.trackError(error);
    }
  }
}
