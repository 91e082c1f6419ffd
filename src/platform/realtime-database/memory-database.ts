/*
 * Values lie in one flat map from full path to value, without a tree. `set` and `remove` change
 * the map first and then hand the changed path to the listeners, each of which decides whether
 * that path concerns it; `push` goes through `set`. Listeners of the connection are kept apart and
 * hear only the `online` setter. All of this runs synchronously, before the returned promise
 * settles.
 */
import type { RealtimeDatabase } from './realtime-database';

interface Listener {
  path: string;
  tell: (changed: string) => void;
}

/** In-memory fake of the database for tests. All parts of a test that share it see each change immediately. */
export class MemoryDatabase implements RealtimeDatabase {
  readonly values = new Map<string, unknown>();
  readonly #listeners = new Set<Listener>();
  readonly #connection = new Set<(isOnline: boolean) => void>();
  #isOnline = true;
  #pushed = 0;

  get online(): boolean {
    return this.#isOnline;
  }

  set online(isOnline: boolean) {
    this.#isOnline = isOnline;
    for (const listener of this.#connection) listener(isOnline);
  }

  /** number of active listeners */
  get listeners(): number {
    return this.#listeners.size + this.#connection.size;
  }

  onConnection(listener: (isOnline: boolean) => void): () => void {
    this.#connection.add(listener);
    listener(this.#isOnline);
    return () => this.#connection.delete(listener);
  }

  onValue(path: string, listener: (value: unknown) => void): () => void {
    const tell = (changed: string) => changed === path && listener(this.values.get(path) ?? null);
    tell(path);
    return this.#listen({ path, tell });
  }

  onChildAdded(path: string, listener: (value: unknown, key: string) => void): () => void {
    // Only direct children count: for `calls`, the place `calls/-000001` is one, but
    // `calls/-000001/name` is not, because its rest contains a slash.
    const isChild = (place: string) => place.startsWith(`${path}/`) && !place.slice(path.length + 1).includes('/');
    const tell = (changed: string) => {
      // `remove` reports its path too. Without the check of the map, a removed child would be
      // announced as an added one.
      if (isChild(changed) && this.values.has(changed))
        listener(this.values.get(changed), changed.slice(path.length + 1));
    };
    for (const place of [...this.values.keys()]) tell(place);
    return this.#listen({ path, tell });
  }

  async push(path: string, value: unknown): Promise<string> {
    // The zeros make the order of the text equal to the order of the pushes: `-000010` sorts after
    // `-000009`, whereas `-10` would sort before `-9`.
    const key = `-${String(++this.#pushed).padStart(6, '0')}`;
    await this.set(`${path}/${key}`, value);
    return key;
  }

  async set(path: string, value: unknown): Promise<void> {
    // Stores a copy, so that a caller who later changes its object doesn't change the stored
    // value.
    this.values.set(path, structuredClone(value));
    this.#tell(path);
  }

  async remove(path: string): Promise<void> {
    this.values.delete(path);
    this.#tell(path);
  }

  #listen(listener: Listener): () => void {
    this.#listeners.add(listener);
    return () => this.#listeners.delete(listener);
  }

  #tell(path: string): void {
    // Loops over a copy, because a callback may add a listener. A set would visit the new one in
    // the same loop, although it has already heard the present value when it was added.
    for (const { tell } of [...this.#listeners]) tell(path);
  }
}
