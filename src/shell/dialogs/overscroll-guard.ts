/** Keeps lists one pixel away from their ends while they are touched. At the end of a list, some web views would scroll
 *  the whole page instead. */
export class OverscrollGuard {
  readonly #views = new Set<string>();

  /** Adds a view. `selector` finds its element, even after the view was drawn again. */
  registerView(selector: string): void {
    if (this.#views.size === 0)
      document.addEventListener('touchstart', (event) => this.#onTouch(event.target as Element), { passive: true });
    this.#views.add(selector);
  }

  #onTouch(target: Element): void {
    const list = target.closest('.custom-scrollable');
    if (!list || ![...this.#views].some((selector) => list.closest(selector))) return;
    if (list.scrollTop === 0) list.scrollTop = 1;
    else if (list.scrollTop + list.clientHeight >= list.scrollHeight) list.scrollTop--;
  }
}
