import { type Component, markRaw, shallowReactive, toRaw } from 'vue';
import { texts } from '../../localization';
import { ObservableObject } from '../../toolkit';

export interface PageWindow {
  message: string;
  title: string;
  confirmLabel: string;
  /** A message has none: there is nothing to choose. */
  cancelLabel?: string;
  modalClass?: string;
  /** Only its buttons answer it. */
  isChoice?: boolean;
  onConfirm?: () => void;
  onCancel?: () => void;
}

/** Keeps a second tap that was meant for one window from answering the next. */
const GAP = 500;

/** The page's own window for messages and questions: one at a time, in the order asked. */
export class WindowService extends ObservableObject {
  current?: PageWindow;
  pendingWindows: PageWindow[] = [];
  /** windows of features, over whatever view is open; each opens and closes itself */
  readonly own = shallowReactive<{ component: Component; vm: object }[]>([]);
  /** A window is open, or was just closed and the next one has to wait. */
  isWindowOpened = false;

  showMessage(message: string, callback?: () => void, { title = texts.alert }: { title?: string } = {}): void {
    this.#show({ message, title, confirmLabel: texts.ok, onConfirm: callback, onCancel: callback });
  }

  /** `buttons`: two labels separated by a comma, the confirming one first. */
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

  /** `vm` becomes the component's prop of that name. */
  addOwn(component: Component, vm: object): void {
    this.own.push(markRaw({ component, vm }));
  }

  confirmModalView(): void {
    this.#close(this.current?.onConfirm);
  }

  cancelModalView(): void {
    this.#close(this.current?.onCancel);
  }

  /** Left without pressing a button. */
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
    // Before the callback: whatever it does, the queue goes on.
    setTimeout(() => {
      this.isWindowOpened = false;
      const next = this.pendingWindows.shift();
      if (next) this.#show(next);
    }, GAP);
    callback?.();
  }
}
