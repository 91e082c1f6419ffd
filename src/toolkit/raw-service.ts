import { markRaw } from 'vue';
import { Listeners } from './events';

/** Base of services that own data. Screens don't notice changes of its fields, so events must report them. */
export abstract class RawService<Events extends object = object> {
  readonly #listeners = new Listeners<Events>();

  constructor() {
    // Prevents a reactive proxy, on which #private members would fail.
    markRaw(this);
  }

  /** Adds a listener. Returns a function that removes it. */
  bind<E extends keyof Events>(event: E, handler: (record: Events[E]) => void): () => void {
    return this.#listeners.bind(event, handler);
  }

  unbind(event: keyof Events, handler?: (record: never) => void): void {
    this.#listeners.unbind(event, handler);
  }

  trigger<E extends keyof Events>(event: E, record: Events[E]): void {
    this.#listeners.trigger(event, record);
  }
}
