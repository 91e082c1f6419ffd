/** Returns the index of the slide that is shown after the list was replaced. */
export const slideAfterBinding = (current: number, count: number, keepCurrent: boolean): number =>
  keepCurrent && current < count ? current : 0;

/** Returns the slide where a swipe ends. A tenth of a slide's width is enough to reach the next one. */
export function slideAfterSwipe(from: number, moved: number, width: number, count: number): number {
  if (Math.abs(moved) < width / 10) return from;
  return Math.max(0, Math.min(count - 1, from + Math.sign(moved)));
}
