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

// Its other way of travelling runs scripts of the database's host in the page.
forceWebSockets();

/** While somebody waits for the line. */
const RETRY_EVERY = 1000;

/** The hosted database. Its library is large: reach this file only by `openRealtimeDatabase`. */
export class HostedDatabase implements RealtimeDatabase {
  readonly #database: Database;

  constructor(configuration: FirebaseOptions, name: string) {
    // One line for the page's life: every call uses it again.
    const app = getApps().find((known) => known.name === name) ?? initializeApp({ ...configuration }, name);
    this.#database = getDatabase(app);
  }

  /** Left to itself, the library pauses longer after each loss, and for minutes while the page is out of sight. */
  onConnection(listener: (isOnline: boolean) => void): () => void {
    let retrying: ReturnType<typeof setInterval> | undefined;
    const stopListening = this.onValue('.info/connected', (isOnline) => {
      clearInterval(retrying);
      // Disturbs no attempt that is under way.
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

/** The library refuses a record with an absent field. */
const storable = (value: unknown): unknown => JSON.parse(JSON.stringify(value ?? null));
