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

/** Base class of all viewers. It shows a PDF document, and on its pages the boxes for the patient's texts and
 *  signatures. Each subclass decides what the user can do with the boxes, and what is saved. */
export abstract class PdfDocumentViewer extends ObservableObject implements PdfViewer {
  /** set if boxes can be placed, moved and removed */
  readonly editor?: PdfEditViewer;
  readonly canFill: boolean = true;
  readonly isMobile = matchMedia('(any-pointer: coarse)').matches;
  readonly zoom = new Zoom();
  /** sizes of the pages; empty until the document has loaded */
  pages: PageSize[] = [];
  boxes: PlacedBox[] = [];
  /** text found on the page beside each box, by the box's number */
  labels: Record<number, string> = {};
  /** index of the page in the middle of the window */
  currentPage = 0;
  /** the selected box */
  lastClicked?: PlacedBox;
  /** the box that is being signed in a dialog, and the strokes drawn there */
  drawing?: { box: PlacedBox; lines: SignatureLines };
  /** false while the document is being saved or downloaded, and after it was saved */
  isSaveEnabled = true;
  isUnreadable = false;
  /** true if the document needs a password */
  isProtected = false;
  /** true if dragging with the mouse moves the page, false if it selects text */
  isPanning = false;
  /** number of boxes made so far, including removed ones; the next box gets it as its number */
  elementsCount = 0;

  // Private, so that Vue in this frame doesn't make proxies of objects that belong to the PDF reader or to the page
  // around the frame.
  readonly #host: PdfHost;
  readonly #record: ImageRecord;
  #realFile = '';
  #pdf?: PdfFile;
  #entriesAtStart = '';
  #isShown = false;
  /** The PDF file that was made for the latest upload, and the texts and signatures (`boxes`) that the user had entered
   *  when it was made. If the upload fails and the user tries again, the same `File` must be sent, or the document
   *  could be stored twice. The upload recognizes a repeated file by its name, size and date, and a new `File` has a
   *  new date. */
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
    // Hides the loading indicator of the page around this frame, because it would keep the user from going back. The
    // frame has an indicator of its own.
    hostPage.hideLoading();
    await this.load();
  }

  /** Loads the document: at the start, and whenever the user tries again after a failure. */
  async load(): Promise<void> {
    this.isUnreadable = false;
    try {
      this.#realFile = await hostPage.readDocument(this.#record);
      const pdf = await PdfFile.open(bytesOf(this.#realFile));
      this.#pdf = pdf;
      const first = await pdf.size(0);
      // A damaged page gets the size of the first one, so that the other pages can still be read.
      const sizes = Array.from({ length: pdf.pagesCount }, (_, index) => pdf.size(index).catch(() => ({ ...first })));
      this.pages = await Promise.all(sizes);
      this.initSavedElements();
      // Signatures that the document already has can be changed only in the editor.
      for (const box of this.boxes) box.isDisabled = !this.editor && box.type === 'signature' && isFilled(box);
      this.#entriesAtStart = this.#entries();
    } catch (error) {
      this.isUnreadable = true;
      this.isProtected = error instanceof Error && error.name === 'PasswordException';
      hostPage.explain(this.isProtected ? texts.viewerProtected : error, texts.viewerUnreadable);
    }
  }

  /** Called when the first page was drawn, or could not be drawn. */
  async onShown(): Promise<void> {
    if (this.#isShown) return;
    this.#isShown = true;
    if (this.#host.shouldShowNextButton()) this.#host.set('nextButtonVisible', true);
    for (const index of this.pages.keys()) await this.#readLabels(index);
  }

  async #readLabels(page: number): Promise<void> {
    const boxes = this.boxesOf(page);
    // In the editor, boxes can be moved, so the text beside them doesn't name them.
    if (this.editor || !boxes.length) return;
    const words = await this.#pdf!.words(page);
    for (const box of boxes) this.labels[box.number] = wordsBeside(box, words, this.pages[page]!.height);
  }

  get hasEntries(): boolean {
    const isSigning = Boolean(this.drawing?.lines.strokes.length);
    return isSigning || (this.pages.length > 0 && this.#entries() !== this.#entriesAtStart);
  }

  /** Returns the document for the components that draw it. */
  pdf(): PdfFile {
    return this.#pdf!;
  }

  // Functions that viewers override.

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

  /** Returns the name of a box for screen readers. No other box has the same name. */
  nameOf(box: PlacedBox): string {
    const kind = box.type === 'text' ? texts.viewerTextBox : texts.viewerSignature;
    const number = this.boxesOf(box.page).findIndex((one) => one.number === box.number) + 1;
    const place = `${kind} ${number}, ${fill(texts.viewerPage, { page: box.page + 1 })}`;
    const label = this.labels[box.number];
    if (!label) return place;
    const isShared = this.boxes.some((one) => one.number !== box.number && this.labels[one.number] === label);
    if (isShared) return `${label}, ${place}`;
    // Screen readers must always say that a box is for a signature. For a text box, the label is enough.
    return box.type === 'text' || label.includes(kind) ? label : `${kind}: ${label}`;
  }

  getPageElements(): PdfElement[][] {
    return this.pages.map((_page, index) => this.boxesOf(index).map(elementOf));
  }

  /** Returns the numbers of the pages with filled boxes, from 1. */
  getChangedPagesNumbers(): number[] {
    return this.pages.flatMap((_page, index) => (this.boxesOf(index).some(isFilled) ? index + 1 : []));
  }

  #entries(): string {
    return JSON.stringify(this.getPageElements());
  }

  registerDrawing(box: PlacedBox): void {
    if (!this.canFill || box.isDisabled) return;
    const lines = new SignatureLines();
    // Starts with the strokes of an earlier signature, so that the user can add to them.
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

  /** Saves the document. After a success, `prepareIframe` removes this viewer's frame from the page. */
  async prepareAndSave(): Promise<void> {
    if (await this.#guard('Save', () => this.save())) this.#host.prepareIframe();
  }

  async prepareAndDownload(): Promise<void> {
    const isDone = await this.#guard('Download', async () => {
      // Without filled boxes, the original file is downloaded.
      const file = this.getChangedPagesNumbers().length ? await this.getFile() : this.#realFile;
      download(file, this.#host.filename);
    });
    if (isDone) this.isSaveEnabled = true;
  }

  /** Resolves with a copy of the whole document that includes what the user has added: the texts and signatures in the
   *  boxes on its pages. */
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

  /** Runs `work`, unless the document is being saved or downloaded, or has already been saved. Resolves with true if
   *  `work` has succeeded. */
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
