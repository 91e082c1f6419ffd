/** Tree of values on a server that notifies every open page of changes. The participants of a call find each other
 *  there. */
export interface RealtimeDatabase {
  /** Calls `listener` with the present state of the connection, and again after each change. */
  onConnection(listener: (isOnline: boolean) => void): () => void;
  /** Calls `listener` with the value at `path`, or null if there is none, and again after each change. Returns a
   *  function that removes the listener. */
  onValue(path: string, listener: (value: unknown) => void): () => void;
  /** Calls `listener` once for each child of `path`, including those that already exist. Returns a function that
   *  removes the listener. */
  onChildAdded(path: string, listener: (value: unknown, key: string) => void): () => void;
  /** Adds a child whose key sorts after all earlier ones. Resolves with the key once the server has stored the
   *  child. */
  push(path: string, value: unknown): Promise<string>;
  set(path: string, value: unknown): Promise<void>;
  remove(path: string): Promise<void>;
}
