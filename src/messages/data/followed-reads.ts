/** Runs one request at a time for each key. */
export class FollowedReads<Result> {
  readonly #running = new Map<string, Promise<Result>>();
  /** Requests that follow the running ones, because the data may have changed since those began. */
  readonly #next = new Map<string, Promise<Result>>();
  /** Keys of requests that have just begun. Calls at the same moment share them. */
  readonly #justStarted = new Set<string>();

  read(key: string, start: () => Promise<Result>): Promise<Result> {
    const running = this.#running.get(key);
    if (!running) return this.#start(key, start);
    return this.#justStarted.has(key) ? running : (this.#next.get(key) ?? this.#follow(key, running, start));
  }

  #follow(key: string, running: Promise<Result>, start: () => Promise<Result>): Promise<Result> {
    const begin = () => {
      this.#next.delete(key);
      return this.#start(key, start);
    };
    const next = running.then(begin, begin);
    this.#next.set(key, next);
    return next;
  }

  #start(key: string, start: () => Promise<Result>): Promise<Result> {
    const read = start().finally(() => this.#running.delete(key));
    this.#running.set(key, read);
    this.#justStarted.add(key);
    queueMicrotask(() => this.#justStarted.delete(key));
    return read;
  }
}
