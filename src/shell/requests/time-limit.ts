/** default time-out of a request, in milliseconds */
export const REQUEST_TIMEOUT = 10_000;

/** Time-out of a request. `signal` aborts the request when the time is over, or when the caller's own signal does. */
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

  /** Starts the time-out again, because another part of the reply has arrived. */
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
