import { type AppContext, h, render, type VNode } from 'vue';
import type { ProtocolAction, ProtocolComponent } from '../model/installed-protocol';
import type { BaseShowProtocolViewModel } from './base-show-protocol-view-model';
import { isForLanguage } from './component-code';

/** Starts the components of a protocol after its layout is drawn. */
export class ComponentStart {
  /** Functions by element id. `componentReady` calls the element's function, which ends the wait in `#render`. */
  readonly #rendering = new Map<string, () => void>();
  readonly #roots: Element[] = [];

  constructor(
    private readonly vm: BaseShowProtocolViewModel,
    /** Element in which this protocol is shown. Elements are searched only inside it, because the same protocol may be
     *  on the page a second time, in one of the application's own tabs. */
    private readonly layout: HTMLElement,
    private readonly page: AppContext,
  ) {}

  async run(): Promise<void> {
    const { components = [] } = this.vm.protocol.meta;
    const all = components.filter(isForLanguage).flatMap((component) =>
      (component.meta?.actions ?? []).map(async (action) => {
        if (action.type === 'load') await this.#call(component, action);
        if (action.type === 'loadReact') await this.#render(component, action);
      }),
    );
    await Promise.all(all);
  }

  /** Simulates a press on a component. */
  press(componentId: string): void {
    this.layout.querySelector<HTMLElement>(`[data-component-id="${CSS.escape(componentId)}"]`)?.click();
  }

  componentReady(elementId: string): void {
    this.#rendering.get(elementId)?.();
  }

  end(): void {
    for (const root of this.#roots) render(null, root);
  }

  /** Draws a component into its element. Resolves when the component's code reports that it is ready. */
  async #render(component: ProtocolComponent, action: ProtocolAction): Promise<void> {
    const { elementId = '' } = action;
    const root = this.layout.querySelector(`#${CSS.escape(elementId)}`);
    if (!root) throw new Error(`The layout has no element "${elementId}"`);
    const ready = new Promise<void>((resolve) => this.#rendering.set(elementId, resolve));
    const element = this.#call(component, action) as VNode;
    element.appContext = this.page;
    this.#roots.push(root);
    render(element, root);
    await ready;
  }

  /** Calls a function of the component's code and passes `h` to it, because drawing must use the page's own copy of
   *  Vue. */
  #call(component: ProtocolComponent, { expression = '' }: ProtocolAction): unknown {
    const expressions = this.vm.getExpressionsObj(component);
    if (!expressions?.[expression]) throw new Error(`"${component.componentId}" has no "${expression}" to start with`);
    return expressions[expression](h);
  }
}
