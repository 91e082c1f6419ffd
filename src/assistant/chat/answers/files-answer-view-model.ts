import type { ImageRecord, PickOptions } from '../../../documents';
import type { Services } from '../../../shell/services';
import { plainCopy, ViewModel } from '../../../toolkit';

/** Documents are uploaded for an answer. */
export class FilesAnswerViewModel extends ViewModel {
  answerImages: ImageRecord[];
  readonly #services: Pick<Services, 'imageService'>;

  constructor(
    services: Pick<Services, 'imageService'>,
    readonly uploadRequired: boolean,
    images: ImageRecord[],
    private readonly onUpload?: (images: ImageRecord[]) => void,
  ) {
    super();
    this.#services = services;
    this.answerImages = [...images];
  }

  get canSkip(): boolean {
    return !this.answerImages.length && !this.uploadRequired;
  }

  async upload({ mimeType }: Pick<PickOptions, 'mimeType'> = {}): Promise<void> {
    try {
      this.answerImages.push(...(await this.#services.imageService.uploadAndSaveImages({ mimeType })));
      this.onUpload?.(this.result().answerImages);
    } catch {
      // The user has read why.
    }
  }

  result(): { answerImages: ImageRecord[] } {
    return { answerImages: plainCopy(this.answerImages) };
  }
}
