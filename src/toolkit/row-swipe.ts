type SwipeDirection = 'left' | 'right';

/** Pixels that a finger may move before its touch is no longer a tap. */
const SLOP = 10;
const SWIPE = 40;
const HOLD = 600;

interface Gestures {
  /** Returns whether the row may be swiped. */
  start(row: HTMLElement): boolean;
  /** Called when a swiped row is let go, without a direction if it wasn't moved far enough. */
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

/** Recognises swipes and long presses on rows of a list, by finger or mouse. */
export class RowSwipe {
  #touch?: Touch;
  #wasSwiped = false;

  constructor(private readonly gestures: Gestures) {}

  /** True while a press may become a long one. The browser's menu for pictures and links is suppressed then, because it
   *  would end the press. */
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

  /** Ends the gesture. The browser raises `pointercancel` when it uses the touch to scroll the page. */
  onPointercancel = (): void => this.#end();

  /** Suppresses the click that follows when a mouse releases a swiped row. */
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
