const shapes = ['circle', 'rect', 'triangle'] as const;
const MARKS = 2 * shapes.length;

/** Returns how the points of a series are drawn: their shape, and whether they are hollow. Not everybody can tell the
 *  lines apart by their colours. If a chart has more series than colours, a repeated colour gets other points. */
export function pointMark(place: number): { shape?: (typeof shapes)[number]; isHollow: boolean } {
  const turn = (place + Math.floor(place / MARKS)) % MARKS;
  return { shape: shapes[Math.floor(turn / 2)], isHollow: turn % 2 !== 0 };
}
