/**
 * One read of a conversation at a time. Who asks during a read may have been told of something that it no longer finds:
 * one more follows for all of them, and brings what both have found.
 */
export class FollowedReads<Item> {
  readonly #running = new Map<string, Promise<Item[]>>();
  readonly #next = new Map<string, Promise<Item[]>>();

  constructor(private readonly readNew: (key: string) => Promise<Item[]>) {}

  read(key: string): Promise<Item[]> {
    const running = this.#running.get(key);
    const next = this.#next.get(key) ?? (running && this.#follow(key, running));
    return next ?? this.#start(key);
  }

  #follow(key: string, running: Promise<Item[]>): Promise<Item[]> {
    const next = running
      .catch(() => [])
      .then(async (found) => {
        this.#next.delete(key);
        return [...found, ...(await this.#start(key))];
      });
    this.#next.set(key, next);
    return next;
  }

  #start(key: string): Promise<Item[]> {
    const read = this.readNew(key).finally(() => this.#running.delete(key));
    this.#running.set(key, read);
    return read;
  }
}
