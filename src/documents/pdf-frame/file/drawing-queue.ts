/** Priority queue that draws one page at a time, starting with the one nearest to the current page. */
export class DrawingQueue {
  readonly #waiting = new Map<number, () => Promise<void>>();
  #isRunning = false;

  constructor(private readonly currentPage: () => number) {}

  /** Adds a page, and replaces an entry that is waiting for the same page. */
  add(page: number, draw: () => Promise<void>): void {
    this.#waiting.set(page, draw);
    if (!this.#isRunning) void this.#run();
  }

  drop(page: number): void {
    this.#waiting.delete(page);
  }

  async #run(): Promise<void> {
    this.#isRunning = true;
    // Lets all pages that are needed now join the queue, so that the nearest one is drawn first.
    await Promise.resolve();
    while (this.#waiting.size) {
      const here = this.currentPage();
      const [next] = [...this.#waiting.keys()].sort((a, b) => Math.abs(a - here) - Math.abs(b - here));
      const draw = this.#waiting.get(next!)!;
      this.#waiting.delete(next!);
      await draw();
    }
    this.#isRunning = false;
  }
}
