import { askScript } from './ask-script';

type Handler = (record: never) => void;

/** Event emitter: keeps the listeners of one object by the name of the event. */
export class Listeners<Events extends object> {
  readonly #handlers = new Map<PropertyKey, Handler[]>();

  /** Adds a listener. Returns a function that removes it. */
  bind<E extends keyof Events>(event: E, handler: (record: Events[E]) => void): () => void {
    this.#handlers.set(event, [...(this.#handlers.get(event) ?? []), handler]);
    return () => this.unbind(event, handler);
  }

  /** Removes one handler of the event, or all of them if none is given. */
  unbind(event: keyof Events, handler?: Handler): void {
    const left = handler ? this.#handlers.get(event)?.filter((bound) => bound !== handler) : undefined;
    if (left?.length) this.#handlers.set(event, left);
    else this.#handlers.delete(event);
  }

  /** Calls all listeners, even if one of them throws an error. */
  trigger<E extends keyof Events>(event: E, record: Events[E]): void {
    for (const handler of this.#handlers.get(event) ?? []) askScript(() => handler(record as never));
  }
}
