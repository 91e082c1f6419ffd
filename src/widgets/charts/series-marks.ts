const shapes = ['circle', 'rect', 'triangle'] as const;
const MARKS = 2 * shapes.length;

/** Returns the shape of a series' points, for people who can't tell the lines apart by colour. */
export function pointMark(place: number): { shape?: (typeof shapes)[number]; isHollow: boolean } {
  // The seventh series gets another mark than the first, because the colours repeat after six series.
  const turn = (place + Math.floor(place / MARKS)) % MARKS;
  return { shape: shapes[Math.floor(turn / 2)], isHollow: turn % 2 !== 0 };
}
