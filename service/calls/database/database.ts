import { areRelated, stepsOf, type Value, ValueTree } from './value-tree';

/** Hears the place that changed, or its own when more than that changed, with the value there. */
export type Watcher = (steps: string[], value: Value) => void;

/** What calls write for each other, in memory. */
export class Database {
  readonly #tree = new ValueTree();
  readonly #watchers = new Set<{ steps: string[]; watcher: Watcher }>();

  get(path: string): Value {
    return this.#tree.get(stepsOf(path));
  }

  /** Each change is told at once: a record that its writer removes right away is still seen. */
  set(path: string, value: unknown): void {
    const steps = stepsOf(path);
    this.#tree.set(steps, value);
    for (const { steps: watched, watcher } of [...this.#watchers]) {
      if (!areRelated(steps, watched)) continue;
      const place = steps.length > watched.length ? steps : watched;
      watcher(place, this.#tree.get(place));
    }
  }

  /** Answers the function that ends it. */
  watch(path: string, watcher: Watcher): () => void {
    const entry = { steps: stepsOf(path), watcher };
    this.#watchers.add(entry);
    return () => this.#watchers.delete(entry);
  }
}
