import { texts } from '../../localization';
import { failureText } from '../../shell/requests/request-error';
import type { Services } from '../../shell/services';
import { BACK, ViewModel } from '../../toolkit';
import type { ImageRecord } from '../model/image-record';
import type { PdfElement } from '../model/pdf-boxes';
import type { PdfAction, PdfHost, PdfResults, PdfViewer, PdfViewers } from './frame-contract';
import { framePage } from './frame-page';

type Needs = Pick<Services, 'app' | 'dialogs' | 'navigation' | 'page' | 'site' | 'viewService'>;

/** One document opened in the frame. The viewer lives there and works with this object; its results are events here. */
export class PdfViewerViewModel extends ViewModel<PdfResults> implements PdfHost {
  readonly filename: string;
  readonly url: string;
  readonly iframeDiv = '#pdf-iframe';
  readonly nextButtonText: string;
  nextButtonVisible = false;
  /** What is saved now can't be taken back by leaving. */
  loading = false;
  backButtonVisible = true;
  /** Another number is another frame. */
  frame = 0;
  /** empty: so is the frame */
  source = '';
  // Private, so that this page's Vue doesn't unwrap what the frame's has wrapped.
  #viewer?: PdfViewer;
  /** Entries of the browser's history when the frame had loaded. */
  #historyLength = 0;
  #isSaving = false;
  readonly #services: Needs;
  /** Whoever opened the document is asked before each save: true when nothing is left to do. */
  holdSave = async (): Promise<boolean> => false;

  constructor(
    services: Needs,
    readonly file: ImageRecord,
    readonly action: PdfAction,
  ) {
    super();
    this.#services = services;
    this.filename = file.images[0]?.name ?? '';
    this.url = framePage(services);
    this.nextButtonText = this.getNextButtonText();
    services.app.showLoading();
  }

  /** lives in the frame */
  get viewer(): PdfViewer | undefined {
    return this.#viewer;
  }

  /** The boxes of each page, as they are filled in by now. */
  get boxes(): PdfElement[][] {
    // The frame goes away, and its records with it.
    return JSON.parse(JSON.stringify(this.#viewer?.getPageElements() ?? []));
  }

  onViewBound(): void {
    this.source = this.url;
  }

  getNextButtonText(): string {
    return this.action === 'fill' || this.action === 'sign' ? texts.saveAndSend : texts.saveAndClose;
  }

  shouldShowNextButton(): boolean {
    return this.action !== 'review';
  }

  prepareIframe(): void {
    if (this.#isSaving) this.#stepOverFrame();
    this.#viewer = undefined;
    this.loading = false;
    this.source = '';
    this.frame++;
  }

  async startUpload(): Promise<void> {
    const isStaying = await this.#services.viewService.unsavedChangesOf(this).isStaying();
    if (!isStaying || !this.#viewer) return Promise.reject();
    this.loading = true;
  }

  /** The frame has loaded a page; `viewers` are there if it was the right one. */
  async onFrameLoaded(viewers: PdfViewers | undefined): Promise<void> {
    const { app, dialogs, navigation, site } = this.#services;
    if (viewers) {
      this.#historyLength = history.length;
      this.#viewer = new viewers[this.action](this);
      void this.#viewer.init();
      return;
    }
    const wasWorking = this.#viewer !== undefined;
    this.prepareIframe();
    app.hideLoading();
    const { frame } = this;
    if (!wasWorking) await dialogs.showMessage(failureText({ status: site.isOnLine() ? 500 : 0 }));
    // The user may have gone back meanwhile.
    if (frame === this.frame) navigation.navigate(BACK);
  }

  /** After a save the viewer is gone, and with it perhaps the rest of its promise. */
  async onSave(): Promise<void> {
    if (this.#isSaving) return;
    this.#isSaving = true;
    try {
      if (!(await this.holdSave())) await this.#viewer?.prepareAndSave();
    } finally {
      this.#isSaving = false;
      this.loading = false;
    }
  }

  hasUnsavedChanges(): boolean {
    return this.#viewer?.hasEntries ?? false;
  }

  onNavigateBack(): void {
    this.#isSaving = false;
    this.prepareIframe();
    this.#services.app.hideLoading();
  }

  /** Some browsers count what a frame has shown as steps of the page. */
  #stepOverFrame(): void {
    this.#isSaving = false;
    const steps = history.length - this.#historyLength;
    if (steps > 0) this.#services.app.history.go(-steps);
  }
}
