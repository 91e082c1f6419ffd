import { type Component, markRaw, shallowReactive, toRaw } from 'vue';
import { texts } from '../../localization';
import { ObservableObject } from '../../toolkit';

export interface PageWindow {
  message: string;
  title: string;
  confirmLabel: string;
  /** undefined for a message, which has only one button */
  cancelLabel?: string;
  modalClass?: string;
  /** true: if the window is closed without a button, neither `onConfirm` nor `onCancel` is called */
  isChoice?: boolean;
  onConfirm?: () => void;
  onCancel?: () => void;
}

/** Milliseconds between two windows, so that a double tap on a button of the first doesn't also press a button of the
 *  second. */
const GAP = 500;

/** The page's own dialogs for messages and questions. They appear one at a time, in the order in which they were
 *  requested. */
export class WindowService extends ObservableObject {
  current?: PageWindow;
  pendingWindows: PageWindow[] = [];
  /** Dialogs that belong to features. Each dialog opens and closes itself, and can appear over any view. */
  readonly own = shallowReactive<{ component: Component; vm: object }[]>([]);
  /** True while a dialog is open, and during the short pause before the next one. */
  isWindowOpened = false;

  showMessage(message: string, callback?: () => void, { title = texts.alert }: { title?: string } = {}): void {
    this.#show({ message, title, confirmLabel: texts.ok, onConfirm: callback, onCancel: callback });
  }

  /** Opens a question. `buttons` are two labels separated by a comma. The first one confirms. */
  showConfirm(
    message: string,
    yes?: () => void,
    no?: () => void,
    buttons = texts.confirmButtons,
    title = texts.confirm,
    modalClass?: string,
    isChoice?: boolean,
    signal?: AbortSignal,
  ): void {
    const [confirmLabel = texts.ok, cancelLabel = texts.cancel] = buttons.split(',');
    const window = { message, title, confirmLabel, cancelLabel, modalClass, isChoice, onConfirm: yes, onCancel: no };
    this.#show(window);
    signal?.addEventListener('abort', () => this.#withdraw(window));
  }

  /** Adds a feature's dialog. Its component gets `vm` as a prop. */
  addOwn(component: Component, vm: object): void {
    this.own.push(markRaw({ component, vm }));
  }

  confirmModalView(): void {
    this.#close(this.current?.onConfirm);
  }

  cancelModalView(): void {
    this.#close(this.current?.onCancel);
  }

  /** Called when the user closes the window without pressing one of its buttons. */
  dismissModalView(): void {
    this.#close(this.current?.isChoice ? undefined : this.current?.onCancel);
  }

  #show(window: PageWindow): void {
    if (this.isWindowOpened) this.pendingWindows.push(window);
    else {
      this.isWindowOpened = true;
      this.current = window;
    }
  }

  #withdraw(window: PageWindow): void {
    if (toRaw(this.current) === window) this.cancelModalView();
    else if (this.pendingWindows.some((one) => toRaw(one) === window)) {
      this.pendingWindows = this.pendingWindows.filter((one) => toRaw(one) !== window);
      window.onCancel?.();
    }
  }

  #close(callback?: () => void): void {
    if (!this.current) return;
    this.current = undefined;
    // Starts the pause before the callback is called, so that the next window opens even if the callback throws.
    setTimeout(() => {
      this.isWindowOpened = false;
      const next = this.pendingWindows.shift();
      if (next) this.#show(next);
    }, GAP);
    callback?.();
  }
}
