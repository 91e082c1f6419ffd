/** Keeps the reading position when the list changes its height. Some browsers have no scroll anchoring. */
export class PlaceKeeper {
  #anchor?: { element: Element; bottom: number };

  constructor(
    private readonly scroller: HTMLElement,
    /** returns whether the user had scrolled to the end before the list changed its height */
    private readonly isAtEnd: () => boolean,
  ) {}

  /** Remembers the lower edge of the first visible message. The messages below it then stay where they are, even if the
   *  height of this message changes. */
  note(): void {
    const { bottom, top } = this.scroller.getBoundingClientRect();
    const messages = this.scroller.querySelectorAll('.message');
    const element = firstOf(messages, (message) => message.getBoundingClientRect().bottom > top + 1);
    const place = element?.getBoundingClientRect();
    this.#anchor = element && place!.top < bottom ? { element, bottom: place!.bottom - top } : undefined;
  }

  /** Scrolls the remembered message back to its old position, or scrolls to the end if `isAtEnd` returns true. */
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

/** Returns the first element for which `isWanted` is true, by binary search. `isWanted` must also be true for all
 *  elements after it. */
function firstOf(elements: ArrayLike<Element>, isWanted: (element: Element) => boolean): Element | undefined {
  let [from, to] = [0, elements.length];
  while (from < to) {
    const middle = (from + to) >> 1;
    if (isWanted(elements[middle]!)) to = middle;
    else from = middle + 1;
  }
  return elements[from];
}
