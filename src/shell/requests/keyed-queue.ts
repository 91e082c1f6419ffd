import { untilSettled } from './request-error';

/** Keyed queue: work with the same key runs one after the other, all other work at once. After a failure the caller
 *  gets the error at once, but the next work waits until the failed request can't take effect any more: a slow service
 *  may go on after the time-out. Work must not wait for further work with its own key, or both would wait for ever. */
export class KeyedQueue {
  readonly #last = new Map<unknown, Promise<void>>();

  /** Runs `work` after all earlier work that shares one of the keys in `about`. Keys can be ids, texts or objects. */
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
