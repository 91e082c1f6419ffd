/** Work on one thing begins when the work before it has ended. Different things wait for nobody. */
export class InOrder {
  readonly #last = new Map<string, Promise<unknown>>();

  do<Result>(thing: string, work: () => Promise<Result>): Promise<Result> {
    const before = this.#last.get(thing);
    const result = before ? before.then(work) : work();
    const end = result
      .catch(() => {})
      .then(() => {
        if (this.#last.get(thing) === end) this.#last.delete(thing);
      });
    this.#last.set(thing, end);
    return result;
  }
}
