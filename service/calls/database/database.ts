import { areRelated, stepsOf, type Value, ValueTree } from './value-tree';

/** Called after a change of the watched value, with the new value at the path `steps`. If only a part of the watched
 *  value has changed, `steps` is the path of that part. Otherwise it is the watched path. */
export type Watcher = (steps: string[], value: Value) => void;

/** In-memory database through which the sides of a call exchange data. */
export class Database {
  readonly #tree = new ValueTree();
  readonly #watchers = new Set<{ steps: string[]; watcher: Watcher }>();

  get(path: string): Value {
    return this.#tree.get(stepsOf(path));
  }

  /** Stores a value and immediately calls the watchers. So they also see a record that its writer removes right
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

  /** Calls `watcher` after each change at `path`. Returns a function that ends this. */
  watch(path: string, watcher: Watcher): () => void {
    const entry = { steps: stepsOf(path), watcher };
    this.#watchers.add(entry);
    return () => this.#watchers.delete(entry);
  }
}
