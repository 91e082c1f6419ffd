/** For so long a doctor may call in vain where nothing shows that the service is well again. */
const LONGEST = 30_000;
/** Whoever refuses one thing may answer all others: nothing is asked for again sooner than this because of a sign. */
const SHORTEST = 5000;
/** For the same reason an answer is a sign only after so long without any. */
const SILENCE = 10_000;

/** What ends the pauses that last. */
const pauses = new Set<() => void>();
let answeredAt = performance.now();

/** Something shows that the service answers again: a notification, a return of the user's. Whoever waits before another try
 *  waits no longer. */
export function endPauses(): void {
  for (const end of pauses) end();
}

/** A request was answered. `isChange`: it has stored something, such as a message. */
export function noteAnswer(isChange: boolean): void {
  const now = performance.now();
  if (isChange || now - answeredAt > SILENCE) endPauses();
  answeredAt = now;
}

/** Before something is asked for again that has failed. The pause grows with each failure, as whoever refuses may do so
 *  because too much is asked, and ends as soon as the service is known to answer. */
export class GrowingPause {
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

  /** Nobody waits any more: it never ends. */
  stop(): void {
    this.#end();
  }

  /** It has worked. */
  reset(): void {
    this.stop();
    this.#failures = 0;
  }
}
