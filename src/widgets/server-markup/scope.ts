import type { VNode } from 'vue';
import { ObservableObject } from '../../toolkit';
import { type ListSource, toDataSource, uidOf } from '../../toolkit/data-source';

type Members = Record<string, unknown>;

/** Compiled markup as a render function. Returns a plain text if the markup has no elements. */
export type Draw = (names: object, cache: unknown[]) => VNode | string;

/** Event that is passed to handlers in markup. */
class MarkupEvent {
  readonly target: EventTarget | null;
  /** the control that was pressed or changed */
  readonly button: HTMLElement;
  readonly sender: { element: HTMLElement };

  constructor(
    readonly event: Event,
    /** item of the list that contains the control; outside of lists the view model */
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

/** Names that markup takes from the page during rendering: helpers of the compiler, classes such as `Math`, and objects
 *  that the application publishes. */
const OF_THE_PAGE = /^([_$A-Z]|vemo|parse(Int|Float)$|isNaN$)/;
let isDrawing = false;

/** Finds the values that markup uses by name. Inside a list, the list item is searched first, then the view model.
 *  Event handlers can also use all functions of the page. */
export class Scope {
  /** object that compiled markup uses in `with (names)` */
  readonly names: object = new Proxy(
    {},
    {
      // During rendering, an unknown name such as `status` is undefined, and not the window's own `status`.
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
    /** names from the `v-for` loops that contain the element, with their values */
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

  /** Returns a copy of this scope for the inside of a `v-for` loop. `names` contains the variables of this loop. They are
   *  added to those of the outer loops, and hide outer ones of the same name. */
  with(names: Members): Scope {
    return new Scope(this.model, this.around, { ...this.loop, ...names });
  }

  /** Returns a key and a scope for each item of a list. */
  each(items?: ListSource<unknown>): { key: string | number; scope: Scope }[] {
    const view = toDataSource(items ?? []).view();
    return view.map((item, index) => ({ key: uidOf(item) ?? index, scope: new Scope(item, this) }));
  }

  /** Returns the scope for the content of a widget. If the widget renders its content for each item of a list, names
   *  are looked up in that item first. */
  within(slot: { item?: unknown } = {}): Scope {
    return 'item' in slot ? new Scope(slot.item, this) : this;
  }

  /** Wraps a browser event in a `MarkupEvent` for a handler. Returns events of widgets unchanged. */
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
