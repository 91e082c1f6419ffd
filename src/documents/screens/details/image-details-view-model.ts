/*
 * Lets the user edit the description, date and type of a picture. The values at opening are kept
 * in `opened`, and `entered` gives the current ones in the same shape, so that the two can be
 * compared. `onDone` submits the form; `saveChanges` then sends the changes and passes the updated
 * record to the caller's callback.
 */
import { chosen, hasOwnChanges, type RecordForm, saveAndLeave } from '../../../shell/forms/record-form';
import { type FormServices, ScreenForm } from '../../../shell/forms/screen-form';
import { getDecodedValue } from '../../../shell/helpers/character-references';
import { isDenied } from '../../../shell/requests/request-error';
import type { RestServices } from '../../../shell/requests/rest-service';
import type { ImageRecord } from '../../model/image-record';

type ImageDetails = Pick<ImageRecord, 'description' | 'date' | 'type'>;

const detailsOf = ({ date, description = '', type }: ImageRecord): ImageDetails => ({
  description: getDecodedValue(description),
  date,
  type,
});

/** Form for the description, date and type of a picture. */
export class ImageDetailsViewModel extends ScreenForm<'imageService'> implements RecordForm<ImageDetails, ImageRecord> {
  description: string;
  date: ImageRecord['date'] | Date;
  type: ImageRecord['type'];
  opened: ImageDetails;
  readonly entriesOf = detailsOf;
  readonly words = { date: chosen, type: chosen } as const;
  readonly #server: RestServices;

  constructor(
    services: FormServices<'imageService' | 'server'>,
    readonly image: ImageRecord,
    private readonly onSaved: (image: ImageRecord) => void,
  ) {
    super(services);
    this.#server = services.server;
    this.opened = detailsOf(image);
    // `detailsOf` has already turned a missing description into an empty text, so the assertion
    // holds.
    this.description = this.opened.description!;
    this.date = image.date;
    this.type = image.type;
  }

  get entered(): ImageDetails {
    const { date, description, type } = this;
    // The field may hold a `Date`, but the record has text. 14:00 UTC on 13 December 2026 becomes
    // "2026-12-13T14:00:00.000Z".
    return { description, date: typeof date === 'string' ? date : date.toISOString(), type };
  }

  override hasUnsavedChanges(): boolean {
    return hasOwnChanges(this);
  }

  readStored(): Promise<ImageRecord> {
    const reading = this.services.imageService.readImage(this.image._id, this.#server);
    // `isDenied` is also true if the picture was deleted. This error is ignored here, because the save that follows
    // tells the user that the picture was deleted.
    return reading.catch((error) => (isDenied(error) ? this.image : Promise.reject(error)));
  }

  async saveChanges(changes: Partial<ImageDetails>): Promise<void> {
    // The callback runs only after the update has succeeded. If it fails, the error goes to the
    // caller of this method.
    this.onSaved(await this.services.imageService.updateImage(this.image._id, changes, this.#server));
  }

  async onDone(): Promise<void> {
    await this.submit(() => saveAndLeave(this, this.services));
  }
}
