import { texts } from '../../localization';
import { ObservableObject } from '../../toolkit';
import type { ShellServices } from '../services';

export const overlayNames = ['general', 'item', 'list', 'linear'] as const;
type OverlayName = (typeof overlayNames)[number];

interface LoadingOverlay {
  isShown: boolean;
  /** The element it covers; the whole page without one. */
  container?: Element;
  extraClasses: string;
}

/** Milliseconds until a slow save covers the page. From then on "Back" does nothing. */
const SAVING_TIMEOUT = 100;
const LOADING_TIMEOUT = 200;

const hidden = (): LoadingOverlay => ({ isShown: false, extraClasses: '' });

/** Shows that something is loading or being saved, and only when it is slow. There is one overlay of each kind for the
 *  whole page: the guard that ends first hides it for all. */
export class LoadingTool extends ObservableObject {
  readonly overlays: Record<OverlayName, LoadingOverlay> = {
    general: hidden(),
    item: hidden(),
    list: hidden(),
    linear: hidden(),
  };
  /** while something is being saved */
  savingLabel?: string;
  /** the part that is done, from 0 to 1, where that is known */
  savingProgress?: number;
  /** What was saved or deleted a moment ago: a screen reader says so each time. */
  told = { count: 0, text: '' };
  #custom?: OverlayName;
  /** The views that lay open when the saving began. No #private field: the cover is drawn anew when they change. */
  private covered: string[] = [];
  readonly #services: Pick<ShellServices, 'app' | 'reports' | 'sectionService'>;

  constructor(services: Pick<ShellServices, 'app' | 'reports' | 'sectionService'>) {
    super();
    this.#services = services;
  }

  /** "Saving..." covers the page, but not what has opened since: a call has to be heard and left. */
  get isSavingShown(): boolean {
    return this.savingLabel !== undefined && this.covered.includes(this.#currentView);
  }

  get #currentView(): string {
    return `#${this.#services.app.view()?.id}`;
  }

  showLoading(): void {
    this.overlays.general.isShown = true;
  }

  hideLoading(): void {
    this.overlays.general.isShown = false;
  }

  showCustomLoading(container?: Element, overlay: OverlayName = 'general'): void {
    this.#custom = overlay;
    this.#show(overlay, container);
  }

  hideCustomLoading(): void {
    if (this.#custom) this.#hide(this.#custom);
    this.#custom = undefined;
  }

  guardSlowRead(work: Promise<unknown>): void {
    this.guardSlowReadForElement(undefined, 'general', work);
  }

  /** `overlay`: a name, and further classes after blanks. A failure goes to `onError` and no further; the overlay stays
   *  while that works. A function finds an element that may not be drawn yet. */
  guardSlowReadForElement(
    element: Element | undefined | (() => Element | undefined),
    overlay: OverlayName | `${OverlayName} ${string}`,
    work: Promise<unknown>,
    onError?: (error: unknown) => unknown,
  ): void {
    const [name, ...classes] = overlay.split(/ +/) as [OverlayName, ...string[]];
    let isShown = false;
    let timer: ReturnType<typeof setTimeout>;
    const show = () => {
      const container = typeof element === 'function' ? element() : element;
      // Covering the page instead would also cover the way back.
      if (typeof element === 'function' && !container) {
        timer = setTimeout(show, LOADING_TIMEOUT);
        return;
      }
      isShown = true;
      this.#show(name, container, classes.join(' '));
    };
    timer = setTimeout(show, LOADING_TIMEOUT);
    void work
      .finally(() => clearTimeout(timer))
      .catch((error) => onError?.(error))
      .catch((error) => this.#services.reports.trackError(error))
      .then(() => isShown && this.#hide(name));
  }

  /** Answers `work` itself, whose failure is the caller's. */
  guardSlowSave<Value>(work: Promise<Value>, label = texts.saving): Promise<Value> {
    this.covered = [this.#currentView, ...this.#services.sectionService.getOpenViews()];
    const timer = setTimeout(() => {
      this.savingLabel = label;
    }, SAVING_TIMEOUT);
    const end = () => {
      clearTimeout(timer);
      this.savingLabel = undefined;
      this.savingProgress = undefined;
    };
    work.then(end, end);
    return work;
  }

  /** The form closes, and who can't see that hears it. */
  tellSaved(): void {
    this.tell(texts.saved);
  }

  tellDeleted(): void {
    this.tell(texts.deleted);
  }

  guardSlowDelete<Value>(work: Promise<Value>): Promise<Value> {
    work.then(
      () => this.tellDeleted(),
      () => {},
    );
    return this.guardSlowSave(work, texts.deleting);
  }

  /** For who can't see what has changed. */
  tell(text: string): void {
    this.told = { count: this.told.count + 1, text };
  }

  #show(name: OverlayName, container?: Element, extraClasses = ''): void {
    Object.assign(this.overlays[name], { isShown: true, container, extraClasses });
  }

  #hide(name: OverlayName): void {
    Object.assign(this.overlays[name], { ...hidden(), container: undefined });
  }
}
