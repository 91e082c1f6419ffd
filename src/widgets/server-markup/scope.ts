import type { VNode } from 'vue';
import { ObservableObject } from '../../toolkit';
import { type ListSource, toDataSource, uidOf } from '../../toolkit/data-source';

type Members = Record<string, unknown>;

/** Compiled markup. Of a text alone it makes no node. */
export type Draw = (names: object, cache: unknown[]) => VNode | string;

/** What a handler gets for an event of markup. */
class MarkupEvent {
  readonly target: EventTarget | null;
  /** the control that was pressed or changed */
  readonly button: HTMLElement;
  readonly sender: { element: HTMLElement };

  constructor(
    readonly event: Event,
    /** the item of the list in which the control stands, else the view model */
    readonly data: unknown,
  ) {
    this.target = event.target;
    this.button = event.currentTarget as HTMLElement;
    this.sender = { element: this.button };
  }

  preventDefault(): void {
    this.event.preventDefault();
  }
}

/** Names that markup takes from the page while it is drawn: the compiler's helpers, classes such as `Math`, and what the
 *  application publishes. */
const OF_THE_PAGE = /^([_$A-Z]|vemo|parse(Int|Float)$|isNaN$)/;
let isDrawing = false;

/** Where markup finds its names: in the item of a list first, then in what lies around it. Handlers find every function
 *  of the page too. */
export class Scope {
  /** for `with (names)` */
  readonly names: object = new Proxy(
    {},
    {
      // What a record lacks is empty, even if the window has a "status" or a "location".
      has: (_, name: string) =>
        name === '$scope' || Boolean(this.ownerOf(name)) || (isDrawing && !OF_THE_PAGE.test(name)),
      get: (_, name) => {
        if (name === '$scope') return this;
        const owner = this.ownerOf(name);
        const value = owner?.[name as string];
        return typeof value === 'function' ? value.bind(owner) : value;
      },
      set: (_, name: string, value) => {
        const owner = this.ownerOf(name);
        if (owner instanceof ObservableObject) owner.set(name, value);
        else if (owner) owner[name] = value;
        return Boolean(owner);
      },
    },
  );

  constructor(
    private readonly model: unknown,
    private readonly around?: Scope,
    /** what loops around this place call their items */
    private readonly loop: Members = {},
  ) {}

  draw(markup: Draw, cache: unknown[]): ReturnType<Draw> {
    isDrawing = true;
    try {
      return markup.call(this.model, this.names, cache);
    } finally {
      isDrawing = false;
    }
  }

  /** The same with the names of a loop. */
  with(names: Members): Scope {
    return new Scope(this.model, this.around, names);
  }

  /** A scope for each item of a list. */
  each(items?: ListSource<unknown>): { key: string | number; scope: Scope }[] {
    const view = toDataSource(items ?? []).view();
    return view.map((item, index) => ({ key: uidOf(item) ?? index, scope: new Scope(item, this) }));
  }

  /** Widgets hand the item to their content when they draw one for each. */
  within(slot: { item?: unknown } = {}): Scope {
    return 'item' in slot ? new Scope(slot.item, this) : this;
  }

  /** Widgets have events of their own. */
  event(event: unknown): unknown {
    return event instanceof Event ? new MarkupEvent(event, this.model) : event;
  }

  private ownerOf(name: PropertyKey): Members | undefined {
    const { loop, model } = this;
    if (Object.hasOwn(loop, name)) return loop;
    if (typeof model === 'object' && model !== null && name in model) return model as Members;
    return this.around?.ownerOf(name);
  }
}
