import { markRaw } from 'vue';
import { Listeners } from './events';

/** Base of services that own records and caches. Unlike an `ObservableObject` it stays itself wherever it is kept: its
 *  #private members work, and a record taken out of it is the one that was put in. Screens learn of changes by events. */
export abstract class RawService<Events extends object = object> {
  readonly #listeners = new Listeners<Events>();

  constructor() {
    markRaw(this);
  }

  /** Answers the function that ends it. */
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
