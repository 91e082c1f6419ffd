/** Milliseconds until a request is given up. */
export const REQUEST_TIMEOUT = 10_000;

/** Ends a request that takes too long, or that its caller no longer needs. */
export class TimeLimit {
  isOver = false;
  readonly #controller = new AbortController();
  #timer?: ReturnType<typeof setTimeout>;

  constructor(
    private readonly timeout = REQUEST_TIMEOUT,
    caller?: AbortSignal,
  ) {
    const abort = () => this.#controller.abort();
    this.restart();
    if (caller?.aborted) abort();
    caller?.addEventListener('abort', abort, { signal: this.#controller.signal });
  }

  get signal(): AbortSignal {
    return this.#controller.signal;
  }

  /** Something has arrived. */
  restart(): void {
    this.clear();
    this.#timer = setTimeout(() => {
      this.isOver = true;
      this.#controller.abort();
    }, this.timeout);
  }

  clear(): void {
    clearTimeout(this.#timer);
  }
}
