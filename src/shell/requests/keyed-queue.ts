import { untilSettled } from './request-error';

/** Keyed queue: functions with the same key run one after the other, all others in parallel. If a function fails, its
 *  caller gets the error immediately. The next function with the same key waits until the failed request can't take
 *  effect any more, because a slow service may still carry it out after the time-out. A function must not wait for
 *  another one with the same key, because both would then wait for ever. */
export class KeyedQueue {
  readonly #last = new Map<unknown, Promise<void>>();

  /** Runs `work` when all earlier functions have ended that share one of the keys in `about`. Keys can be ids, texts or
   *  objects. */
  do<Result>(about: readonly unknown[], work: () => Promise<Result>): Promise<Result> {
    const before = about.flatMap((thing) => this.#last.get(thing) ?? []);
    const result = before.length ? Promise.all(before).then(work) : work();
    const end = result.then(() => {}, untilSettled);
    for (const thing of about) this.#last.set(thing, end);
    void end.then(() => {
      for (const thing of about) if (this.#last.get(thing) === end) this.#last.delete(thing);
    });
    return result;
  }
}
