import type { RecordForm } from '../../../shell/forms/record-form';
import type { RestServices } from '../../../shell/requests/rest-service';
import type { Services } from '../../../shell/services';
import type { ImageRecord } from '../../model/image-record';
import type { PdfElement } from '../../model/pdf-boxes';

/** Boxes of a PDF, by page and position. The value is `undefined` if the box was removed. */
type Boxes = Record<string, PdfElement | undefined>;

function byPlace(pages: readonly PdfElement[][] = []): Boxes {
  const boxes: Boxes = {};
  for (const [page, elements] of pages.entries())
    for (const element of elements) {
      let place = `${page} ${element.left} ${element.top}`;
      while (boxes[place]) place += '+';
      boxes[place] = element;
    }
  return boxes;
}

/** Form for the boxes on the pages of a PDF. The service can only store all boxes together, so changes are merged with
 *  those of other devices. */
export class PdfBoxesForm implements RecordForm<Boxes, ImageRecord> {
  opened: Boxes;
  unanswered?: RecordForm<Boxes>['unanswered'];
  readonly #server: RestServices;

  constructor(
    private readonly services: Pick<Services, 'imageService' | 'server'>,
    /** the record as it was opened; after a save, the record as it is stored */
    public image: ImageRecord,
    private readonly pages: () => PdfElement[][],
  ) {
    this.#server = services.server;
    this.opened = this.entriesOf(image);
  }

  get entered(): Boxes {
    // Sets all known boxes to `undefined`, which deletes them, and then adds the boxes that are on the pages now. The
    // boxes in `unanswered` were sent, but no reply came. The service may have them, so they must be deleted too.
    const known = [this.opened, ...(this.unanswered ?? [])].flatMap(Object.keys);
    const removed = Object.fromEntries(known.map((place) => [place, undefined]));
    return { ...removed, ...byPlace(this.pages()) };
  }

  entriesOf({ docPdfData }: ImageRecord): Boxes {
    return byPlace(docPdfData?.elementsEdit);
  }

  readStored(): Promise<ImageRecord> {
    return this.services.imageService.readImage(this.image._id, this.#server);
  }

  async saveChanges(changes: Boxes, stored: ImageRecord): Promise<void> {
    const boxes = Object.entries({ ...this.entriesOf(stored), ...changes });
    const elementsEdit = this.pages().map((_, page) =>
      boxes.flatMap(([place, box]) => (box && Number.parseInt(place, 10) === page ? box : [])),
    );
    const docPdfData = elementsEdit.some((elements) => elements.length) ? { elementsEdit } : null;
    this.image = await this.services.imageService.updateImage(this.image._id, { docPdfData }, this.#server);
  }
}
