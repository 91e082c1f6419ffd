/** Runs one request at a time for each key. Calls at the same moment share a request. Calls while that request is
 *  running share one further request after it, because the data may have changed in the meantime. */
export class FollowedReads<Result> {
  readonly #running = new Map<string, Promise<Result>>();
  readonly #next = new Map<string, Promise<Result>>();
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
