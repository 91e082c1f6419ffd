import { untilSettled } from './request-error';

/** The one place that knows when something has settled: what comes next about a thing begins when nothing of the last try can
 *  arrive any more, since a slow service does its work after the time-out. Whoever has asked learns of the failure at once, and
 *  different things wait for nobody. Work that asks for a turn of its own about the same thing would wait for itself. */
export class InOrder {
  readonly #last = new Map<unknown, Promise<void>>();

  /** `about`: things of any kind, such as an id, a text or a form. */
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
