import { watch } from 'vue';
import type { ImageRecord, PickOptions } from '../../../documents';
import type { Services } from '../../../shell/services';
import { plainCopy, ViewModel } from '../../../toolkit';

/** View model for an answer that consists of uploaded documents. */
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
    // Watches the array, because the list on the screen removes documents from it directly.
    this.track(() => watch(this.answerImages, () => onChange?.(this.result().answerImages), { flush: 'sync' }));
  }

  get canSkip(): boolean {
    return !this.answerImages.length && !this.uploadRequired;
  }

  async upload({ mimeType }: Pick<PickOptions, 'mimeType'> = {}): Promise<void> {
    try {
      this.answerImages.push(...(await this.#services.imageService.uploadAndSaveImages({ mimeType })));
    } catch {
      // The user has already seen an error message.
    }
  }

  result(): { answerImages: ImageRecord[] } {
    return { answerImages: plainCopy(this.answerImages) };
  }
}
