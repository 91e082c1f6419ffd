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
  /** "#" and the id that styles know it by */
  elementId?: string;
  /** nothing for a plain notice */
  component?: Component;
  viewModel: object;
}

const SHOW_TIME = 2000;

/** Short notices that slide in from the top, one at a time and the newest first. */
export class PopupService extends ObservableObject {
  current?: Popup;
  readonly tasks: Popup[] = [];
  /** Finds the look of a popup that a script of an edition has brought. */
  findOther?: (elementId: string) => Component | undefined;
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

  /** Nobody has to hurry: a notice stays while it is pointed at or has the focus. */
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
