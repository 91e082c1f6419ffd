/** A tree of values on a server that tells each open page of every change. Calls find each other through it. */
export interface RealtimeDatabase {
  /** Hears true when the line stands and false when it is lost; for the first time at once or soon. Each of the three
   *  listeners answers the function that ends it. */
  onConnection(listener: (isOnline: boolean) => void): () => void;
  /** Hears the value that stands there, then each new one; null when there is none. */
  onValue(path: string, listener: (value: unknown) => void): () => void;
  /** Hears of each child once, those that stand there already included. */
  onChildAdded(path: string, listener: (value: unknown, key: string) => void): () => void;
  /** Adds a child whose key stands after all earlier ones. Resolves with the key once the server has it. */
  push(path: string, value: unknown): Promise<string>;
  set(path: string, value: unknown): Promise<void>;
  remove(path: string): Promise<void>;
}
