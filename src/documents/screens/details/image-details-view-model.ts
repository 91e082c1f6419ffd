import { getDecodedValue } from '../../../shell/helpers/character-references';
import type { Services } from '../../../shell/services';
import { BACK, plainCopy, ViewModel } from '../../../toolkit';
import type { ImageRecord } from '../../model/image-record';

export type ImageDetails = Pick<ImageRecord, 'description' | 'date' | 'type'>;

interface DetailsEvents {
  editImageDone: { image: ImageRecord; updateData: ImageDetails };
}

/** What the patient says of a picture. */
export class ImageDetailsViewModel extends ViewModel<DetailsEvents> {
  description = '';
  date: ImageRecord['date'] | Date = '';
  type: ImageRecord['type'];
  loading = false;

  constructor(
    private readonly services: Pick<Services, 'navigation'>,
    readonly image: ImageRecord,
  ) {
    super();
    this.refreshImageDetails();
  }

  /** What is stored takes the place of what was entered. */
  refreshImageDetails(): void {
    const { description = '', date, type } = this.image;
    Object.assign(this, { description: getDecodedValue(description), date, type });
  }

  onDone(): void {
    if (this.loading) return;
    const { description, type } = this;
    const date = typeof this.date === 'string' ? this.date : this.date.toISOString();
    this.trigger('editImageDone', { image: plainCopy(this.image), updateData: { description, date, type } });
  }

  onCancel(): void {
    this.services.navigation.navigate(BACK);
  }

  hasUnsavedChanges(): boolean {
    const { description = '', date, type } = this.image;
    return this.description !== getDecodedValue(description) || this.date !== date || this.type !== type;
  }
}
