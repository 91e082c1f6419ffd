import { untilSettled } from './request-error';

/** Runs functions with the same key one after the other. A function must not wait for a later one with the same key:
 *  the later one begins only when the first has ended, so both would wait for ever. */
export class KeyedQueue {
  readonly #last = new Map<unknown, Promise<void>>();

  /** Runs `work` when all earlier functions have ended that share one of the keys in `about`. Keys can be ids, texts or
   *  objects. */
  do<Result>(about: readonly unknown[], work: () => Promise<Result>): Promise<Result> {
    const before = about.flatMap((thing) => this.#last.get(thing) ?? []);
    const result = before.length ? Promise.all(before).then(work) : work();
    // If `work` fails, the next `work` with the same key waits for `untilSettled`, because the service may still carry
    // out a request that has timed out here.
    const end = result.then(() => {}, untilSettled);
    for (const thing of about) this.#last.set(thing, end);
    void end.then(() => {
      for (const thing of about) if (this.#last.get(thing) === end) this.#last.delete(thing);
    });
    return result;
  }
}
