export const LAYOUTS = ['1x1', '2x1', '1x2', '2x2'] as const;

/** number of rows and columns: "2x1" has two rows and one column */
export type Layout = (typeof LAYOUTS)[number];

export interface Grid {
  layout: Layout;
  rows: number;
  columns: number;
  /** size of each viewport, as a CSS value */
  initialWidth: string;
  initialHeight: string;
}

export function gridOf(layout: Layout, platform?: string): Grid {
  const [rows, columns] = layout.split('x').map(Number) as [number, number];
  // Android's web views round half pixels up, so two viewports of 50 % could be larger than the screen.
  const sizeOf = (count: number) => `${100 / count - (platform === 'android' && count > 1 ? 1 : 0)}%`;
  return { layout, rows, columns, initialWidth: sizeOf(columns), initialHeight: sizeOf(rows) };
}
