const shapes = ['circle', 'rect', 'triangle'] as const;
const MARKS = 2 * shapes.length;

/** The points of a series: colours alone don't tell lines apart. Once all colours are used, the next round has other points
 *  for each. */
export function pointMark(place: number): { shape?: (typeof shapes)[number]; isHollow: boolean } {
  const turn = (place + Math.floor(place / MARKS)) % MARKS;
  return { shape: shapes[Math.floor(turn / 2)], isHollow: turn % 2 !== 0 };
}
