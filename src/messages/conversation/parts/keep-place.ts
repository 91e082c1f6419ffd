/** Holds the place of reading while the list around it changes its height: older messages come above, pictures get their
 *  size, the keyboard opens. Not every browser does that by itself. */
export class PlaceKeeper {
  #anchor?: { element: Element; top: number };

  constructor(
    private readonly scroller: HTMLElement,
    private readonly isAtEnd: () => boolean,
  ) {}

  /** Remembers the first message in sight. */
  note(): void {
    const { bottom, top } = this.scroller.getBoundingClientRect();
    const messages = this.scroller.querySelectorAll('.message');
    const element = firstOf(messages, (message) => message.getBoundingClientRect().bottom > top + 1);
    const place = element?.getBoundingClientRect().top ?? bottom;
    this.#anchor = element && place < bottom ? { element, top: place - top } : undefined;
  }

  /** Puts it back where it was. */
  restore(): void {
    const { scroller } = this;
    if (this.isAtEnd()) {
      scroller.scrollTop = scroller.scrollHeight;
      return;
    }
    if (!this.#anchor?.element.isConnected) return;
    const top = this.#anchor.element.getBoundingClientRect().top - scroller.getBoundingClientRect().top;
    const moved = top - this.#anchor.top;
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
