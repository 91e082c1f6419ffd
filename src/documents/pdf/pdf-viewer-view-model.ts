import { texts } from '../../localization';
import { failureText } from '../../shell/requests/request-error';
import type { Services } from '../../shell/services';
import { BACK, ViewModel } from '../../toolkit';
import type { ImageRecord } from '../model/image-record';
import type { PdfElement } from '../model/pdf-boxes';
import type { PdfAction, PdfHost, PdfResults, PdfViewer, PdfViewers } from './frame-contract';
import { framePage } from './frame-page';

type Needs = Pick<Services, 'app' | 'dialogs' | 'navigation' | 'page' | 'site' | 'viewService'>;

/** View model of a document in a frame. The viewer in the frame returns its results as events of this view model. */
export class PdfViewerViewModel extends ViewModel<PdfResults> implements PdfHost {
  readonly filename: string;
  readonly url: string;
  readonly iframeDiv = '#pdf-iframe';
  readonly nextButtonText: string;
  nextButtonVisible = false;
  /** true while the user's changes are being sent; the user can go back only afterwards */
  loading = false;
  backButtonVisible = true;
  /** key of the frame: a new number makes a new frame */
  frame = 0;
  /** address of the page in the frame; empty removes the frame */
  source = '';
  // Must be #private, because Vue wraps all other fields in a proxy, on which the viewer's methods fail.
  #viewer?: PdfViewer;
  /** Length of the browser's history right after the frame has loaded. Pages that are opened in the frame later make
   *  the history longer. After a save, the difference tells how many steps to go back. */
  #historyLength = 0;
  #isSaving = false;
  readonly #services: Needs;
  /** Called before each save. The code that has opened the document may replace this function. If it resolves with
   *  true, nothing is saved. */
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

  /** the viewer inside the frame, once it has loaded */
  get viewer(): PdfViewer | undefined {
    return this.#viewer;
  }

  /** Returns the boxes of each page as they are filled in now. */
  get boxes(): PdfElement[][] {
    // The boxes belong to the page in the iframe that shows the PDF. The iframe is removed when the viewer is closed,
    // but the caller may still use the boxes then. So this returns a copy.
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
    // Normally `onSave` resets `loading` when it has finished. But `onSave` waits for the viewer inside the frame, and
    // the browser stops a frame's code when the frame is removed. `onSave` may then never finish, so `loading` is reset
    // here as well.
    this.loading = false;
    this.source = '';
    this.frame++;
  }

  async startUpload(): Promise<void> {
    const isStaying = await this.#services.viewService.unsavedChangesOf(this).isStaying();
    if (!isStaying || !this.#viewer) return Promise.reject();
    this.loading = true;
  }

  /** Called when the frame has loaded a page. `viewers` are missing if it was an error page. */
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
    // The user may have gone back while the message was shown.
    if (frame === this.frame) navigation.navigate(BACK);
  }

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

  /** Goes back over the frame's pages in the browser's history. Otherwise, "Back" may not leave the view. */
  #stepOverFrame(): void {
    this.#isSaving = false;
    const steps = history.length - this.#historyLength;
    if (steps > 0) this.#services.app.history.go(-steps);
  }
}
