import { untilSettled } from './request-error';

/** Work on one thing begins when nothing of the work before it can arrive any more: a slow service does it after the time-out.
 *  Whoever has asked for that learns of the failure at once. Different things wait for nobody. */
export class InOrder {
  readonly #last = new Map<string, Promise<unknown>>();

  do<Result>(thing: string, work: () => Promise<Result>): Promise<Result> {
    const before = this.#last.get(thing);
    const result = before ? before.then(work) : work();
    const end = result.catch(untilSettled).then(() => {
      if (this.#last.get(thing) === end) this.#last.delete(thing);
    });
    this.#last.set(thing, end);
    return result;
  }

  /** The same among all windows of the browser, unless it is too old for that. */
  doAmongWindows<Result>(thing: string, work: () => Promise<Result>): Promise<Result> {
    // Without https there are no locks.
    const { locks } = navigator as { locks?: LockManager };
    if (!locks) return this.do(thing, work);
    return new Promise((resolve, reject) => {
      const hold = () => {
        const result = work();
        resolve(result);
        return result.catch(untilSettled);
      };
      locks.request(thing, hold).catch(reject);
    });
  }
}
