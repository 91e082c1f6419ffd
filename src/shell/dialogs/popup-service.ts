import { type Component, markRaw, watch } from 'vue';
import { ObservableObject } from '../../toolkit';
import type { ShellServices } from '../services';

export interface Notice {
  title: string;
  text: string;
  /** called when the notice is pressed */
  onClick?: () => void;
}

interface Popup {
  id: number;
  /** "#" and the id of the popup's element, for styles */
  elementId?: string;
  /** undefined for a plain notice */
  component?: Component;
  viewModel: object;
}

const SHOW_TIME = 2000;

/** Short notices that slide into the page, one at a time. If several are waiting, the newest is shown next. */
export class PopupService extends ObservableObject {
  current?: Popup;
  readonly tasks: Popup[] = [];
  /** Finds the component of a popup that a clinic's script has defined. */
  findOther?: (elementId: string) => Component | undefined;
  readonly #components = new Map<string, Component>();
  readonly #services: Pick<ShellServices, 'windowService'>;
  #count = 0;
  #timer?: ReturnType<typeof setTimeout>;

  constructor(services: Pick<ShellServices, 'windowService'>) {
    super();
    this.#services = services;
    // Notices wait while a dialog is open, because they would appear behind it.
    watch(
      () => services.windowService.isWindowOpened,
      () => this.#run(),
    );
  }

  /** Registers the component of a feature's popup. It gets the view model as its prop `vm`. */
  register(elementId: string, component: Component): void {
    this.#components.set(elementId, markRaw(component));
  }

  show(notice: Notice): void;
  show(elementId: string, viewModel: object): void;
  show(popup: Notice | string, viewModel?: object): void {
    if (typeof popup === 'string') {
      const component = this.#find(popup);
      this.tasks.push({ id: this.#count++, elementId: popup, component, viewModel: viewModel! });
    } else this.tasks.push({ id: this.#count++, viewModel: popup });
    this.#run();
  }

  dismiss(): void {
    clearTimeout(this.#timer);
    this.current = undefined;
    this.#run();
  }

  /** Keeps a notice open while it has the focus or the pointer is on it. */
  hold(): void {
    clearTimeout(this.#timer);
  }

  release(): void {
    clearTimeout(this.#timer);
    if (this.current) this.#timer = setTimeout(() => this.dismiss(), SHOW_TIME);
  }

  #find(elementId: string): Component {
    const own = this.#components.get(elementId);
    if (own) return own;
    const other = this.findOther?.(elementId);
    if (!other) throw new Error(`No popup is registered as "${elementId}"`);
    this.register(elementId, other);
    return other;
  }

  #run(): void {
    if (this.current || this.#services.windowService.isWindowOpened) return;
    this.current = this.tasks.pop();
    this.release();
  }
}
