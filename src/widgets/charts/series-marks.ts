const shapes = ['circle', 'rect', 'triangle'] as const;
const MARKS = 2 * shapes.length;

/** Returns the kind of point for a series, because colours alone don't tell lines apart. After all colours have been
 *  used, each gets another kind of point. */
export function pointMark(place: number): { shape?: (typeof shapes)[number]; isHollow: boolean } {
  const turn = (place + Math.floor(place / MARKS)) % MARKS;
  return { shape: shapes[Math.floor(turn / 2)], isHollow: turn % 2 !== 0 };
}
