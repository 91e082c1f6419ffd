/** Holds the place of reading while the list around it changes its height: older messages come above, pictures get their
 *  size, the keyboard opens. Not every browser does that by itself. */
export class PlaceKeeper {
  #anchor?: { element: Element; bottom: number };

  constructor(
    private readonly scroller: HTMLElement,
    private readonly isAtEnd: () => boolean,
  ) {}

  /** Remembers where the first message in sight ends: its day, which stands above it, goes when older ones of that day
   *  come. */
  note(): void {
    const { bottom, top } = this.scroller.getBoundingClientRect();
    const messages = this.scroller.querySelectorAll('.message');
    const element = firstOf(messages, (message) => message.getBoundingClientRect().bottom > top + 1);
    const place = element?.getBoundingClientRect();
    this.#anchor = element && place!.top < bottom ? { element, bottom: place!.bottom - top } : undefined;
  }

  /** Puts it back where it was. */
  restore(): void {
    const { scroller } = this;
    if (this.isAtEnd()) {
      scroller.scrollTop = scroller.scrollHeight;
      return;
    }
    if (!this.#anchor?.element.isConnected) return;
    const bottom = this.#anchor.element.getBoundingClientRect().bottom - scroller.getBoundingClientRect().top;
    const moved = bottom - this.#anchor.bottom;
    if (Math.abs(moved) >= 1) scroller.scrollTop += moved;
  }
}

/** They stand in order, so half of them can be passed over at a time. */
function firstOf(elements: ArrayLike<Element>, isWanted: (element: Element) => boolean): Element | undefined {
  let [from, to] = [0, elements.length];
  while (from < to) {
    const middle = (from + to) >> 1;
    if (isWanted(elements[middle]!)) to = middle;
    else from = middle + 1;
  }
  return elements[from];
}
