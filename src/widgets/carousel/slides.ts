/** The slide to open on when the list is bound again. */
export const slideAfterBinding = (current: number, count: number, keepCurrent: boolean): number =>
  keepCurrent && current < count ? current : 0;

/** Where a swipe ends that began on a slide. A tenth of the slide's width is enough to go on. */
export function slideAfterSwipe(from: number, moved: number, width: number, count: number): number {
  if (Math.abs(moved) < width / 10) return from;
  return Math.max(0, Math.min(count - 1, from + Math.sign(moved)));
}
