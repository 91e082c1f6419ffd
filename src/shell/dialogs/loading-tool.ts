import { texts } from '../../localization';
import { ObservableObject } from '../../toolkit';
import type { ShellServices } from '../services';

export const overlayNames = ['general', 'item', 'list', 'linear'] as const;
type OverlayName = (typeof overlayNames)[number];

interface LoadingOverlay {
  isShown: boolean;
  /** the covered element; without it the whole page is covered */
  container?: Element;
  extraClasses: string;
}

/** Milliseconds after which a slow save covers the page. */
const SAVING_TIMEOUT = 100;
const LOADING_TIMEOUT = 200;

const hidden = (): LoadingOverlay => ({ isShown: false, extraClasses: '' });

/** Overlays for slow tasks. If two tasks share an overlay, it disappears as soon as one of them has ended. */
export class LoadingTool extends ObservableObject {
  readonly overlays: Record<OverlayName, LoadingOverlay> = {
    general: hidden(),
    item: hidden(),
    list: hidden(),
    linear: hidden(),
  };
  /** text on the cover while something is being saved, otherwise undefined */
  savingLabel?: string;
  /** completed part of the save, from 0 to 1, if it is known */
  savingProgress?: number;
  /** Text that screen readers read after something was saved or deleted. `count` changes each time, so that they read a
   *  repeated text again. */
  told = { count: 0, text: '' };
  #custom?: OverlayName;
  /** Views that were open when the save began. A #private field wouldn't be reactive, but the cover has to be updated
   *  when this list changes. */
  private covered: string[] = [];
  readonly #services: Pick<ShellServices, 'app' | 'reports' | 'sectionService'>;

  constructor(services: Pick<ShellServices, 'app' | 'reports' | 'sectionService'>) {
    super();
    this.#services = services;
  }

  /** Returns whether a text such as "Saving..." covers the current view. A view that opens during the save isn't
   *  covered, because a video call may start in it. */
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

  /** Covers an element while `work` is slow. */
  guardSlowReadForElement(
    /** a function if the element isn't drawn yet */
    element: Element | undefined | (() => Element | undefined),
    /** name of the overlay, and CSS classes */
    overlay: OverlayName | `${OverlayName} ${string}`,
    work: Promise<unknown>,
    /** If this function returns a promise, the overlay stays until the promise has settled. */
    onError?: (error: unknown) => unknown,
  ): void {
    const [name, ...classes] = overlay.split(/ +/) as [OverlayName, ...string[]];
    let isShown = false;
    let timer: ReturnType<typeof setTimeout>;
    const show = () => {
      const container = typeof element === 'function' ? element() : element;
      // If the element isn't on the page yet, tries again later. Without an element, `#show` would cover the whole
      // page, including the "Back" button, and the user couldn't leave.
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

  /** Covers the page with "Saving..." while `work` is slow. Returns `work`, so that the caller handles its errors. */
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

  /** Tells users of a screen reader that something was saved. Others see the form close. */
  tellSaved(): void {
    this.tell(texts.saved);
  }

  tellDeleted(): void {
    this.tell(texts.deleted);
  }

  /** Covers the page with "Deleting..." while `work` is slow. Announces the deletion to screen readers, unless `work`
   *  fails or resolves with false. */
  guardSlowDelete<Value>(work: Promise<Value>): Promise<Value> {
    work.then(
      (result) => {
        if (result !== false) this.tellDeleted();
      },
      () => {},
    );
    return this.guardSlowSave(work, texts.deleting);
  }

  /** Makes screen readers read a text. */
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
