/** Work of one kind is done in the order in which it was asked for, one piece after the other. Windows of one browser take
 *  turns, too, unless it is too old for that. */
export class OneByOne {
  #last: Promise<unknown> = Promise.resolve();

  constructor(private readonly name: string) {}

  do<Result>(work: () => Promise<Result>): Promise<Result> {
    // Without https there are no locks.
    const { locks } = navigator as { locks?: LockManager };
    if (locks) return locks.request(this.name, work) as Promise<Result>;
    const result = this.#last.then(work);
    this.#last = result.catch(() => {});
    return result;
  }
}
