import { type Component, markRaw, watch } from 'vue';
import { ObservableObject } from '../../toolkit';
import type { ShellServices } from '../services';

export interface Notice {
  title: string;
  text: string;
  /** what a press on the notice opens */
  onClick?: () => void;
}

interface Popup {
  id: number;
  /** nothing for a plain notice */
  component?: Component;
  viewModel: object;
}

const SHOW_TIME = 2000;

/** Short notices that slide in from the top, one at a time and the newest first. */
export class PopupService extends ObservableObject {
  current?: Popup;
  readonly tasks: Popup[] = [];
  readonly #components = new Map<string, Component>();
  readonly #services: Pick<ShellServices, 'windowService'>;
  #count = 0;
  #timer?: ReturnType<typeof setTimeout>;

  constructor(services: Pick<ShellServices, 'windowService'>) {
    super();
    this.#services = services;
    // Beneath an open window a notice would pass by unseen.
    watch(
      () => services.windowService.isWindowOpened,
      () => this.#run(),
    );
  }

  /** Gives a feature's own popup its look: a component with the view model as prop `vm`. */
  register(elementId: string, component: Component): void {
    this.#components.set(elementId, markRaw(component));
  }

  show(notice: Notice): void;
  show(elementId: string, viewModel: object): void;
  show(popup: Notice | string, viewModel?: object): void {
    const isNotice = typeof popup !== 'string';
    const component = isNotice ? undefined : this.#components.get(popup);
    if (!isNotice && !component) throw new Error(`No popup is registered as "${popup}"`);
    this.tasks.push({ id: this.#count++, component, viewModel: isNotice ? popup : viewModel! });
    this.#run();
  }

  dismiss(): void {
    clearTimeout(this.#timer);
    this.current = undefined;
    this.#run();
  }

  /** Nobody has to hurry: a notice stays while it is pointed at or has the focus. */
  hold(): void {
    clearTimeout(this.#timer);
  }

  release(): void {
    clearTimeout(this.#timer);
    if (this.current) this.#timer = setTimeout(() => this.dismiss(), SHOW_TIME);
  }

  #run(): void {
    if (this.current || this.#services.windowService.isWindowOpened) return;
    this.current = this.tasks.pop();
    this.release();
  }
}
