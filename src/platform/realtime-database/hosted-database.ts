import { type FirebaseOptions, getApps, initializeApp } from 'firebase/app';
import {
  type Database,
  forceWebSockets,
  getDatabase,
  onChildAdded,
  onValue,
  push,
  ref,
  remove,
  set,
} from 'firebase/database';
import type { RealtimeDatabase } from './realtime-database';

// Its other way of travelling runs scripts of the database's host in the page.
forceWebSockets();

/** The hosted database. Its library is large: reach this file only by `openRealtimeDatabase`. */
export class HostedDatabase implements RealtimeDatabase {
  readonly #database: Database;

  constructor(configuration: FirebaseOptions, name: string) {
    // One line for the page's life: every call uses it again.
    const app = getApps().find((known) => known.name === name) ?? initializeApp({ ...configuration }, name);
    this.#database = getDatabase(app);
  }

  onConnection(listener: (isOnline: boolean) => void): () => void {
    return this.onValue('.info/connected', (isOnline) => listener(isOnline === true));
  }

  onValue(path: string, listener: (value: unknown) => void): () => void {
    return onValue(ref(this.#database, path), (snapshot) => listener(snapshot.val()));
  }

  onChildAdded(path: string, listener: (value: unknown, key: string) => void): () => void {
    return onChildAdded(ref(this.#database, path), (snapshot) => listener(snapshot.val(), snapshot.key!));
  }

  async push(path: string, value: unknown): Promise<string> {
    const place = push(ref(this.#database, path));
    await set(place, storable(value));
    return place.key!;
  }

  set(path: string, value: unknown): Promise<void> {
    return set(ref(this.#database, path), storable(value));
  }

  remove(path: string): Promise<void> {
    return remove(ref(this.#database, path));
  }
}

/** The library refuses a record with an absent field. */
const storable = (value: unknown): unknown => JSON.parse(JSON.stringify(value ?? null));
