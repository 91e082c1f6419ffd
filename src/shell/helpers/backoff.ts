/** Longest pause in milliseconds. It is rather short, because a doctor's call can be missed during a pause. */
const LONGEST = 30_000;
/** `endPauses` shortens pauses to this many milliseconds. Ending them at once could flood the service with requests. */
const SHORTEST = 5000;
/** If the service hasn't replied for this many milliseconds, its next reply shows that it works again. */
const SILENCE = 10_000;

/** functions that shorten the running pauses */
const pauses = new Set<() => void>();
let answeredAt = performance.now();

/** Shortens all running pauses. Called when the service may work again: after a notification or a reply, and when the
 *  user returns to the application. */
export function endPauses(): void {
  for (const end of pauses) end();
}

/** Call this function after each successful reply of the service. If the reply shows that the service is probably
 *  working again, this function shortens all pauses, so that failed requests are sent again sooner. `isChange`: whether
 *  the reply belongs to a request that changes data. */
export function noteAnswer(isChange: boolean): void {
  const now = performance.now();
  // If the service has just saved a change, or replies for the first time after a long silence, it is probably working
  // again.
  if (isChange || now - answeredAt > SILENCE) endPauses();
  answeredAt = now;
}

/** Exponential backoff: a pause before a failed request is sent again. */
export class Backoff {
  #failures = 0;
  #end = () => {};

  constructor(private readonly first = 1000) {}

  wait(): Promise<void> {
    this.stop();
    const begun = performance.now();
    const length = Math.min(this.first * 2 ** this.#failures++, LONGEST);
    return new Promise((resolve) => {
      let timer: ReturnType<typeof setTimeout>;
      const endAfter = (time: number) => {
        clearTimeout(timer);
        timer = setTimeout(
          () => {
            this.stop();
            resolve();
          },
          begun + time - performance.now(),
        );
      };
      const endSoon = () => endAfter(Math.min(length, SHORTEST));
      this.#end = () => {
        clearTimeout(timer);
        pauses.delete(endSoon);
      };
      pauses.add(endSoon);
      endAfter(length);
    });
  }

  /** Cancels the pause. Its promise stays pending. */
  stop(): void {
    this.#end();
  }

  /** Cancels the present pause, if there is one, and forgets the earlier failures, so that the next pause is short
   *  again. */
  reset(): void {
    this.stop();
    this.#failures = 0;
  }
}
