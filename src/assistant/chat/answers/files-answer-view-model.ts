import { watch } from 'vue';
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
    onChange?: (images: ImageRecord[]) => void,
  ) {
    super();
    this.#services = services;
    this.answerImages = [...images];
    // The list takes documents away by itself.
    this.track(() => watch(this.answerImages, () => onChange?.(this.result().answerImages), { flush: 'sync' }));
  }

  get canSkip(): boolean {
    return !this.answerImages.length && !this.uploadRequired;
  }

  async upload({ mimeType }: Pick<PickOptions, 'mimeType'> = {}): Promise<void> {
    try {
      this.answerImages.push(...(await this.#services.imageService.uploadAndSaveImages({ mimeType })));
    } catch {
      // The user has read why.
    }
  }

  result(): { answerImages: ImageRecord[] } {
    return { answerImages: plainCopy(this.answerImages) };
  }
}
