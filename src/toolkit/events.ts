import { askScript } from './ask-script';

type Handler = (record: never) => void;

/** The listeners of one object, by the name of the event. */
export class Listeners<Events extends object> {
  readonly #handlers = new Map<PropertyKey, Handler[]>();

  /** Answers the function that ends it, so that `track(() => service.bind(…))` ends with its owner. */
  bind<E extends keyof Events>(event: E, handler: (record: Events[E]) => void): () => void {
    this.#handlers.set(event, [...(this.#handlers.get(event) ?? []), handler]);
    return () => this.unbind(event, handler);
  }

  /** Without a handler, every handler of the event goes. */
  unbind(event: keyof Events, handler?: Handler): void {
    const left = handler ? this.#handlers.get(event)?.filter((bound) => bound !== handler) : undefined;
    if (left?.length) this.#handlers.set(event, left);
    else this.#handlers.delete(event);
  }

  /** Listeners get the caller's own record, in binding order: callers read vetoes back from it. As with events of the
   *  page, a listener that fails is reported, and the others and the caller go on: it may be somebody else's script. */
  trigger<E extends keyof Events>(event: E, record: Events[E]): void {
    for (const handler of this.#handlers.get(event) ?? []) askScript(() => handler(record as never));
  }
}
