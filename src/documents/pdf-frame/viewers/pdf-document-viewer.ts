import { createApp, toRaw } from 'vue';
import { fill, texts } from '../../../localization';
import { download } from '../../../shell/helpers/download';
import { ObservableObject, plainCopy } from '../../../toolkit';
import { SignatureLines } from '../../../widgets/inputs/signature-lines';
import type { ImageRecord } from '../../model/image-record';
import type { PdfElement } from '../../model/pdf-boxes';
import type { PdfHost, PdfResults, PdfViewer } from '../../pdf/frame-contract';
import { boxOf, cutToPage, elementOf, isFilled, type PlacedBox } from '../boxes/placed-box';
import { wordsBeside } from '../boxes/words-beside';
import { bytesOf } from '../file/data-uri';
import { type PageSize, PdfFile } from '../file/pdf-file';
import { hostPage } from '../host-page';
import PdfScreen from '../screen/PdfScreen.vue';
import { sizeOf } from '../signature/strokes';
import { Zoom } from '../zoom';
import type { PdfEditViewer } from './pdf-edit-viewer';

/** Shows a document with the boxes on its pages, downloads and saves it. What can be done with the boxes, each viewer
 *  says itself. */
export abstract class PdfDocumentViewer extends ObservableObject implements PdfViewer {
  /** Where boxes can be placed, moved and removed. */
  readonly editor?: PdfEditViewer;
  readonly canFill: boolean = true;
  readonly isMobile = matchMedia('(any-pointer: coarse)').matches;
  readonly zoom = new Zoom();
  /** empty until the document is there */
  pages: PageSize[] = [];
  boxes: PlacedBox[] = [];
  /** what the page says beside each box, by its number */
  labels: Record<number, string> = {};
  /** the page in the middle of the window, from 0 */
  currentPage = 0;
  /** the chosen box */
  lastClicked?: PlacedBox;
  /** the box that is signed right now, on a surface of its own */
  drawing?: { box: PlacedBox; lines: SignatureLines };
  /** false while the document is saved or downloaded */
  isSaveEnabled = true;
  isUnreadable = false;
  /** It asks for a password before it opens. */
  isProtected = false;
  /** The mouse moves the page and selects no text. */
  isPanning = false;
  /** boxes so far: a number is never used again */
  elementsCount = 0;

  // Private, so that this page's Vue doesn't wrap what belongs to the home page or to the reader.
  readonly #host: PdfHost;
  readonly #record: ImageRecord;
  #realFile = '';
  #pdf?: PdfFile;
  #entriesAtStart = '';
  #isShown = false;
  /** Whoever presses again after a lost answer sends the same file: another one would be stored beside it. */
  #copy?: { boxes: string; file: File };

  constructor(host: PdfHost) {
    super();
    this.#host = host;
    this.#record = toRaw(host.file);
    this.#record.docPdfData ??= hostPage.ownCopy({});
  }

  async init(): Promise<void> {
    createApp(PdfScreen, { vm: this }).mount('#pdf-viewer');
    this.initDocumentEvents();
    // From here on this page shows that it is busy, and the way back is free.
    hostPage.hideLoading();
    await this.load();
  }

  /** The way is tried again when the document couldn't be had. */
  async load(): Promise<void> {
    this.isUnreadable = false;
    try {
      this.#realFile = await hostPage.readDocument(this.#record);
      const pdf = await PdfFile.open(bytesOf(this.#realFile));
      this.#pdf = pdf;
      const first = await pdf.size(0);
      // One damaged page doesn't keep the others from being read.
      const sizes = Array.from({ length: pdf.pagesCount }, (_, index) => pdf.size(index).catch(() => ({ ...first })));
      this.pages = await Promise.all(sizes);
      this.initSavedElements();
      // What is signed already stays as it is.
      for (const box of this.boxes) box.isDisabled = !this.editor && box.type === 'signature' && isFilled(box);
      this.#entriesAtStart = this.#entries();
    } catch (error) {
      this.isUnreadable = true;
      this.isProtected = error instanceof Error && error.name === 'PasswordException';
      hostPage.explain(this.isProtected ? texts.viewerProtected : error, texts.viewerUnreadable);
    }
  }

  /** The reader has the first page before the eyes. */
  async onShown(): Promise<void> {
    if (this.#isShown) return;
    this.#isShown = true;
    if (this.#host.shouldShowNextButton()) this.#host.set('nextButtonVisible', true);
    for (const index of this.pages.keys()) await this.#readLabels(index);
  }

  async #readLabels(page: number): Promise<void> {
    const boxes = this.boxesOf(page);
    // A box that can be moved has no words of its own.
    if (this.editor || !boxes.length) return;
    const words = await this.#pdf!.words(page);
    for (const box of boxes) this.labels[box.number] = wordsBeside(box, words, this.pages[page]!.height);
  }

  get hasEntries(): boolean {
    const isSigning = Boolean(this.drawing?.lines.strokes.length);
    return isSigning || (this.pages.length > 0 && this.#entries() !== this.#entriesAtStart);
  }

  /** The document itself, for whoever draws it. */
  pdf(): PdfFile {
    return this.#pdf!;
  }

  // What the viewers do in their own way.

  protected initSavedElements(): void {
    this.drawElements(this.record().docPdfData?.elementsEdit);
  }

  protected initDocumentEvents(): void {}

  protected async save(): Promise<void> {}

  protected record(): ImageRecord {
    return this.#record;
  }

  protected raise<Name extends keyof PdfResults>(result: Name, record: PdfResults[Name]): void {
    this.#host.trigger(result, record);
  }

  // Boxes.

  protected drawElements(pages: PdfElement[][] | undefined): void {
    for (const [page, elements] of (pages ?? []).slice(0, this.pages.length).entries())
      for (const element of elements) {
        const box = boxOf(element, page, this.elementsCount);
        if (!box) continue;
        this.boxes.push(cutToPage(box, this.pages[page]!));
        this.elementsCount++;
      }
  }

  boxesOf(page: number): PlacedBox[] {
    return this.boxes.filter((box) => box.page === page);
  }

  /** For whoever doesn't see where it is. No other box has the same name. */
  nameOf(box: PlacedBox): string {
    const kind = box.type === 'text' ? texts.viewerTextBox : texts.viewerSignature;
    const number = this.boxesOf(box.page).findIndex((one) => one.number === box.number) + 1;
    const place = `${kind} ${number}, ${fill(texts.viewerPage, { page: box.page + 1 })}`;
    const label = this.labels[box.number];
    if (!label) return place;
    const isShared = this.boxes.some((one) => one.number !== box.number && this.labels[one.number] === label);
    if (isShared) return `${label}, ${place}`;
    // Any text can be typed, but whoever is to sign has to hear it.
    return box.type === 'text' || label.includes(kind) ? label : `${kind}: ${label}`;
  }

  getPageElements(): PdfElement[][] {
    return this.pages.map((_page, index) => this.boxesOf(index).map(elementOf));
  }

  /** Pages with something on them, from 1. */
  getChangedPagesNumbers(): number[] {
    return this.pages.flatMap((_page, index) => (this.boxesOf(index).some(isFilled) ? index + 1 : []));
  }

  #entries(): string {
    return JSON.stringify(this.getPageElements());
  }

  // Signing.

  registerDrawing(box: PlacedBox): void {
    if (!this.canFill || box.isDisabled) return;
    const lines = new SignatureLines();
    // A signature that is there already goes on.
    if (box.viewBox) Object.assign(lines, { strokes: plainCopy(box.signature), size: sizeOf(box.viewBox) });
    this.drawing = { box, lines };
    this.hideButtons();
  }

  finishDrawing(): void {
    const { box, lines } = this.drawing!;
    const { size, strokes } = lines;
    if (!strokes.length && !isFilled(box)) {
      void hostPage.showMessage(texts.emptyMedicalFormSignature);
      return;
    }
    Object.assign(box, { signature: strokes, viewBox: strokes.length ? `0 0 ${size.width} ${size.height}` : '' });
    this.closeDrawing();
  }

  closeDrawing(): void {
    this.drawing = undefined;
    this.showButtons();
  }

  protected showButtons(): void {
    this.#host.set('backButtonVisible', true);
    this.#host.set('nextButtonVisible', this.#host.shouldShowNextButton());
  }

  protected hideButtons(): void {
    this.#host.set('backButtonVisible', false);
    this.#host.set('nextButtonVisible', false);
  }

  // Saving and downloading: one at a time.

  /** The home page's button. When it has succeeded, this page is gone. */
  async prepareAndSave(): Promise<void> {
    if (await this.#guard('Save', () => this.save())) this.#host.prepareIframe();
  }

  async prepareAndDownload(): Promise<void> {
    const isDone = await this.#guard('Download', async () => {
      // Without entries the document goes as it came.
      const file = this.getChangedPagesNumbers().length ? await this.getFile() : this.#realFile;
      download(file, this.#host.filename);
    });
    if (isDone) this.isSaveEnabled = true;
  }

  /** The whole document with the boxes on it. */
  protected async getFile(): Promise<string> {
    const { copyDocument } = await import('../export/copy-document');
    const { length: pagesCount } = this.pages;
    return copyDocument(this.#pdf!, this.boxes, this.getChangedPagesNumbers(), (customFile, pagesNumbers) =>
      hostPage.mergePages({ customFile, pagesNumbers, pagesCount, imageId: this.#record._id }, this.#realFile.length),
    );
  }

  protected async saveNewImage(): Promise<ImageRecord[]> {
    const boxes = JSON.stringify(this.boxes);
    if (this.#copy?.boxes !== boxes)
      this.#copy = { boxes, file: hostPage.newFile(bytesOf(await this.getFile()), this.#host.filename) };
    await this.#host.startUpload();
    return hostPage.saveNewDocument(this.#copy.file);
  }

  /** Answers whether it was done. When it fails, everything is as before, and it can be tried again. */
  async #guard(name: string, work: () => Promise<void>): Promise<boolean> {
    if (!this.isSaveEnabled) return false;
    const start = performance.now();
    this.isSaveEnabled = false;
    hostPage.showLoading();
    try {
      await work();
      console.log(`${name} time: ${((performance.now() - start) / 1000).toFixed(1)}s`);
      return true;
    } catch (error) {
      this.isSaveEnabled = true;
      hostPage.explain(error);
      return false;
    } finally {
      hostPage.hideLoading();
    }
  }
}
