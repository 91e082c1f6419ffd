import { ObservableObject } from '../../toolkit';

const STEPS = [50, 75, 100, 125, 150, 175, 200, 225, 250];
const NATURAL = STEPS.indexOf(100);
const LARGEST = 5;
const SMALLEST = 0.25;
/** Difference in percent that a user hardly notices. Zoom steps that are so close to the fitted size are skipped. */
const TOLERANCE = 6;

/** Zoom of the pages. They are fitted to the window at first, and then enlarged in steps or with two fingers. */
export class Zoom extends ObservableObject {
  /** index of the current zoom step */
  current = NATURAL;
  /** scale that is used in place of the one that belongs to the current zoom step */
  customScale?: number;
  /** true if the user has chosen the size, so that turning the phone doesn't change it */
  isChosen = false;

  get scale(): number {
    return this.customScale ?? STEPS[this.current]! / 100;
  }

  get percent(): string {
    return `${Math.round(100 * this.scale)}%`;
  }

  get canZoomIn(): boolean {
    return this.current < STEPS.length - 1;
  }

  get canZoomOut(): boolean {
    return this.current > 0 || this.scale > STEPS[0]! / 100;
  }

  /** Fits a whole page into the window, unless the user has chosen a size. */
  fit(room: { width: number; height: number }, page: { width: number; height: number }): void {
    if (this.isChosen) return;
    this.customScale = Math.min(room.height / page.height, room.width / page.width, LARGEST);
    const next = STEPS.findIndex((step) => step > 100 * this.customScale! + TOLERANCE);
    this.current = next < 0 ? NATURAL : Math.max(0, next - 1);
  }

  zoomIn(): void {
    this.#step(1);
  }

  zoomOut(): void {
    this.#step(-1);
  }

  /** Sets any scale, as chosen with two fingers. */
  choose(scale: number): void {
    this.isChosen = true;
    this.customScale = Math.min(LARGEST, Math.max(SMALLEST, scale));
    const next = STEPS.findIndex((step) => step > 100 * this.customScale!);
    this.current = next < 0 ? STEPS.length - 1 : Math.max(0, next - 1);
  }

  #step(by: number): void {
    this.isChosen = true;
    this.customScale = undefined;
    this.current = Math.min(STEPS.length - 1, Math.max(0, this.current + by));
  }
}
