/*
 * Gives code that was written for a realtime database direct access to the service's own
 * `Database`. Listeners are told the present state at once and then look again whenever the
 * watched path changes. Each watch is also remembered, so that `close` can end them together.
 */
import type { RealtimeDatabase } from '../../../src/platform/realtime-database';
import type { Database } from '../database';
import { withLists } from '../database/value-tree';

let written = 0;

/** Database functions for the simulated doctor, who runs inside this service and not in a browser. */
export class OwnDatabase implements RealtimeDatabase {
  readonly #endings: (() => void)[] = [];

  constructor(private readonly database: Database) {}

  onConnection(listener: (isOnline: boolean) => void): () => void {
    listener(true);
    return () => {};
  }

  onValue(path: string, listener: (value: unknown) => void): () => void {
    const tell = () => listener(withLists(this.database.get(path)));
    tell();
    return this.#watch(path, tell);
  }

  onChildAdded(path: string, listener: (value: unknown, key: string) => void): () => void {
    let known = new Set<string>();
    const look = () => {
      const children = Object.entries(this.database.get(path) ?? {});
      const added = children.filter(([key]) => !known.has(key));
      // Updated before the listeners run, so a listener that writes below the same path doesn't
      // get a child twice. A child that was removed and comes back counts as new.
      known = new Set(children.map(([key]) => key));
      for (const [key, value] of added) listener(withLists(value), key);
    };
    look();
    return this.#watch(path, look);
  }

  async push(path: string, value: unknown): Promise<string> {
    // The counter is shared by all instances, so calls can't produce the same key. Padding keeps
    // the keys in order as text: 2 becomes `-own000000002`, which stands before `-own000000010`.
    const key = `-own${String(++written).padStart(9, '0')}`;
    this.database.set(`${path}/${key}`, value);
    return key;
  }

  async set(path: string, value: unknown): Promise<void> {
    this.database.set(path, value);
  }

  async remove(path: string): Promise<void> {
    this.database.set(path, null);
  }

  /** Removes all listeners. */
  close(): void {
    for (const end of this.#endings) end();
  }

  #watch(path: string, look: () => void): () => void {
    const end = this.database.watch(path, look);
    this.#endings.push(end);
    return end;
  }
}
