import { texts } from '../../../localization';
import type { PdfElement } from '../../model/pdf-boxes';
import { boxOf, type PlacedBox, SMALLEST_SIZE } from '../boxes/placed-box';
import { hostPage } from '../host-page';
import { PdfDocumentViewer } from './pdf-document-viewer';

/** Returns whether the user is typing in a field. There, "Delete" removes letters and not the selected box. */
const isTyping = ({ target }: Event): boolean => (target as Element).matches?.('input, textarea') ?? false;

/** Viewer that places boxes on the pages and fills them in. They are stored beside the document, whose file stays
 *  unchanged. */
export class PdfEditViewer extends PdfDocumentViewer {
  override readonly editor = this;
  /** number of the box that was placed last, which gets the focus */
  placed?: number;

  /** Adds a box to a page, with its middle at `middle`. */
  createElement(type: PlacedBox['type'], page: number, middle: { x: number; y: number }): PlacedBox {
    const number = this.elementsCount++;
    this.boxes.push(boxOf({ type, text: texts.viewerTextBoxPlaceholder } as PdfElement, page, number)!);
    const box = this.boxes.at(-1)!;
    this.moveTo(box, middle.x - box.width / 2, middle.y - box.height / 2);
    this.markFocused(box);
    this.placed = number;
    return box;
  }

  /** Moves a box, but never beyond its page. */
  moveTo(box: PlacedBox, left: number, top: number): void {
    const page = this.pages[box.page]!;
    box.left = Math.round(Math.max(0, Math.min(page.width - box.width, left)));
    box.top = Math.round(Math.max(0, Math.min(page.height - box.height, top)));
  }

  resize(box: PlacedBox, width: number, height: number): void {
    const page = this.pages[box.page]!;
    const smallest = SMALLEST_SIZE[box.type];
    box.width = Math.round(Math.max(smallest.width, Math.min(page.width - box.left, width)));
    box.height = Math.round(Math.max(smallest.height, Math.min(page.height - box.top, height)));
  }

  markFocused(box: PlacedBox): void {
    this.lastClicked = box;
  }

  markBlurry(box = this.lastClicked): void {
    if (box?.number === this.lastClicked?.number) this.lastClicked = undefined;
  }

  deleteSelectedElement(): void {
    const { lastClicked } = this;
    this.boxes = this.boxes.filter((box) => box.number !== lastClicked?.number);
    this.markBlurry();
  }

  /** Listens for keys in this frame and on the home page, because the browser sends keys only to the page that has the
   *  focus. */
  protected override initDocumentEvents(): void {
    const ended = new AbortController();
    for (const page of [document, hostPage.document]) {
      const { signal } = ended;
      page.addEventListener('keydown', (event) => this.#onKey(event as KeyboardEvent), { signal });
      page.addEventListener('pointerdown', (event) => this.#onPress(event), { signal });
    }
    addEventListener('pagehide', () => ended.abort());
  }

  protected override async save(): Promise<void> {
    const elementsEdit = this.getPageElements();
    const record = this.record();
    record.docPdfData = elementsEdit.some((page) => page.length) ? hostPage.ownCopy({ elementsEdit }) : null;
    this.raise('editPdfDone', { image: record });
  }

  #onKey(event: KeyboardEvent): void {
    if ((event.key !== 'Delete' && event.key !== 'Backspace') || !this.lastClicked || this.drawing) return;
    if (isTyping(event)) return;
    event.preventDefault();
    this.deleteSelectedElement();
  }

  #onPress({ target }: Event): void {
    if (!(target as Element).closest?.('.box, .toolbar, .drawing')) this.markBlurry();
  }
}
