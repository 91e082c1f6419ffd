import { areRelated, stepsOf, type Value, ValueTree } from './value-tree';

/** Called after a change, with the changed path and its new value. If more than the watched path has changed, it is
 *  called with the watched path and its value instead. */
export type Watcher = (steps: string[], value: Value) => void;

/** In-memory database through which the sides of a call exchange data. */
export class Database {
  readonly #tree = new ValueTree();
  readonly #watchers = new Set<{ steps: string[]; watcher: Watcher }>();

  get(path: string): Value {
    return this.#tree.get(stepsOf(path));
  }

  /** Stores a value and calls the watchers at once, so that they also see a record that its writer removes right
   *  away. */
  set(path: string, value: unknown): void {
    const steps = stepsOf(path);
    this.#tree.set(steps, value);
    for (const { steps: watched, watcher } of [...this.#watchers]) {
      if (!areRelated(steps, watched)) continue;
      const place = steps.length > watched.length ? steps : watched;
      watcher(place, this.#tree.get(place));
    }
  }

  /** Returns a function that ends the watching. */
  watch(path: string, watcher: Watcher): () => void {
    const entry = { steps: stepsOf(path), watcher };
    this.#watchers.add(entry);
    return () => this.#watchers.delete(entry);
  }
}
