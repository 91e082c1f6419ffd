type SwipeDirection = 'left' | 'right';

/** How far a finger may stray before a touch is no longer a tap. */
const SLOP = 10;
const SWIPE = 40;
const HOLD = 600;

interface Gestures {
  /** Answers whether the row may follow the finger. */
  start(row: HTMLElement): boolean;
  /** The row was let go. Without a direction it stays as it was. */
  swipe(row: HTMLElement, direction?: SwipeDirection): void;
  hold?(row: HTMLElement, target: Element): void;
}

interface Touch {
  row: HTMLElement;
  x: number;
  y: number;
  holding?: ReturnType<typeof setTimeout>;
  isSwiping: boolean;
}

/** Swipes and long presses on the rows of a list, with a finger or a mouse. While a row is swiped it has
 *  "data-swiped", and its style "--swipe", the way it was moved. */
export class RowSwipe {
  #touch?: Touch;
  #wasSwiped = false;

  constructor(private readonly gestures: Gestures) {}

  /** A long press has begun. For a picture or a link the browser's own menu would come first and end it. */
  get isHolding(): boolean {
    return this.#touch?.holding !== undefined;
  }

  onPointerdown = (event: PointerEvent): void => {
    this.#end();
    this.#wasSwiped = false;
    const target = event.target as Element;
    const row = target.closest<HTMLElement>('.list-row');
    if (!row || !event.isPrimary || event.button !== 0) return;
    this.#touch = { row, x: event.clientX, y: event.clientY, isSwiping: false };
    const { hold } = this.gestures;
    if (!hold) return;
    this.#touch.holding = setTimeout(() => {
      this.#touch = undefined;
      hold(row, target);
    }, HOLD);
  };

  onPointermove = (event: PointerEvent): void => {
    if (!this.#touch) return;
    const { row, x, y, isSwiping } = this.#touch;
    const [across, along] = [event.clientX - x, Math.abs(event.clientY - y)];
    if (!isSwiping) {
      if (Math.max(Math.abs(across), along) < SLOP) return;
      clearTimeout(this.#touch.holding);
      if (along > Math.abs(across) || !this.gestures.start(row)) {
        this.#touch = undefined;
        return;
      }
      this.#touch.isSwiping = true;
      row.dataset.swiped = '';
      row.setPointerCapture(event.pointerId);
    }
    row.style.setProperty('--swipe', `${across}px`);
  };

  onPointerup = (event: PointerEvent): void => {
    const across = event.clientX - (this.#touch?.x ?? event.clientX);
    this.#end(Math.abs(across) < SWIPE ? undefined : across < 0 ? 'left' : 'right');
  };

  /** The page scrolls instead. */
  onPointercancel = (): void => this.#end();

  /** A mouse that lets a row go also clicks it. */
  onClickCapture = (event: Event): void => {
    if (!this.#wasSwiped) return;
    this.#wasSwiped = false;
    event.preventDefault();
    event.stopPropagation();
  };

  #end(direction?: SwipeDirection): void {
    const touch = this.#touch;
    this.#touch = undefined;
    clearTimeout(touch?.holding);
    if (!touch?.isSwiping) return;
    this.#wasSwiped = true;
    delete touch.row.dataset.swiped;
    touch.row.style.removeProperty('--swipe');
    this.gestures.swipe(touch.row, direction);
  }
}
