import justifiedLayout from 'justified-layout';

export interface GridBox {
  width: number;
  height: number;
  top: number;
  left: number;
}

export interface Grid {
  boxes: GridBox[];
  /** undefined for a grid without boxes */
  width?: number;
  height: number;
}

interface Sides {
  top: number;
  right: number;
  bottom: number;
  left: number;
}

/** Returns the padding of each side. "5" is for all sides; "8 4" is 8 above and below, and 4 at the left and right;
 *  four numbers go clockwise from the top. */
export function readPadding(padding: string): Sides {
  const [first = 0, second = first, third, fourth] = padding.trim().split(/\s+/).map(Number);
  if (third === undefined || fourth === undefined) return { top: first, right: second, bottom: first, left: second };
  return { top: first, right: second, bottom: third, left: fourth };
}

const aspectRatio = (size?: { width: number; height: number }) => {
  const ratio = size ? size.width / size.height : 1;
  return ratio > 0 && Number.isFinite(ratio) ? ratio : 1;
};

/** Arranges pictures in rows of about the same height that fill the width. A picture of unknown size counts as a
 *  square. */
export function layoutPictures(
  sizes: readonly ({ width: number; height: number } | undefined)[],
  width: number,
  padding: string,
  rowHeight = 100,
): Grid {
  const containerPadding = readPadding(padding);
  const { boxes, containerHeight } = justifiedLayout(sizes.map(aspectRatio), {
    containerWidth: width,
    containerPadding,
    boxSpacing: 1,
    targetRowHeight: rowHeight,
    targetRowHeightTolerance: 0.2,
  });
  const firstRow = boxes.filter(({ top }) => top === boxes[0]!.top);
  return {
    boxes: boxes.map(({ width, height, top, left }) => ({ width, height, top, left })),
    width: boxes.length ? firstRow.reduce((sum, box) => sum + box.width, 0) + 2 * containerPadding.right : undefined,
    height: containerHeight,
  };
}

/** Returns lengths as CSS values for the style of an element. */
export const inPixels = (lengths: object): Record<string, string> =>
  Object.fromEntries(
    Object.entries(lengths).map(([name, length]) => [name, length === undefined ? 'auto' : `${length}px`]),
  );

export interface Row {
  top: number;
  height: number;
  /** index of the row's first box */
  start: number;
  /** boxes with positions relative to the row */
  boxes: GridBox[];
}

/** Splits a grid into rows, so that each can be rendered on its own. */
export function cutIntoRows(boxes: readonly GridBox[]): Row[] {
  const rows: Row[] = [];
  for (const [index, box] of boxes.entries()) {
    if (rows.at(-1)?.top !== box.top) rows.push({ top: box.top, height: box.height, start: index, boxes: [] });
    rows.at(-1)!.boxes.push({ ...box, top: 0 });
  }
  return rows;
}
