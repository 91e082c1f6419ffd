import { type FirebaseOptions, getApps, initializeApp } from 'firebase/app';
import {
  type Database,
  forceWebSockets,
  getDatabase,
  goOnline,
  onChildAdded,
  onValue,
  push,
  ref,
  remove,
  set,
} from 'firebase/database';
import type { RealtimeDatabase } from './realtime-database';

// Turns off the library's fallback, long polling, because that would run scripts of the database's host in the page.
forceWebSockets();

/** Milliseconds between attempts to restore a lost connection. The library alone may wait for minutes. */
const RETRY_EVERY = 1000;

/** Adapter of the hosted database. Its library is large, so only `openRealtimeDatabase` may import this file, when the
 *  database is needed. */
export class HostedDatabase implements RealtimeDatabase {
  readonly #database: Database;

  constructor(configuration: FirebaseOptions, name: string) {
    // Reuses the library's object with this name, so that the page opens only one connection under each name.
    const app = getApps().find((known) => known.name === name) ?? initializeApp({ ...configuration }, name);
    this.#database = getDatabase(app);
  }

  onConnection(listener: (isOnline: boolean) => void): () => void {
    let retrying: ReturnType<typeof setInterval> | undefined;
    const stopListening = this.onValue('.info/connected', (isOnline) => {
      clearInterval(retrying);
      if (!isOnline) retrying = setInterval(() => goOnline(this.#database), RETRY_EVERY);
      listener(isOnline === true);
    });
    return () => {
      clearInterval(retrying);
      stopListening();
    };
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

/** Removes undefined fields, which the library refuses. */
const storable = (value: unknown): unknown => JSON.parse(JSON.stringify(value ?? null));
