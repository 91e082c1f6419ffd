export const LAYOUTS = ['1x1', '2x1', '1x2', '2x2'] as const;

/** number of rows, "x" and number of columns */
export type Layout = (typeof LAYOUTS)[number];

export interface Grid {
  layout: Layout;
  rows: number;
  columns: number;
  /** of each viewport */
  initialWidth: string;
  initialHeight: string;
}

/** Android's web views round halves up, and the last viewport would not fit. */
export function gridOf(layout: Layout, platform?: string): Grid {
  const [rows, columns] = layout.split('x').map(Number) as [number, number];
  const sizeOf = (count: number) => `${100 / count - (platform === 'android' && count > 1 ? 1 : 0)}%`;
  return { layout, rows, columns, initialWidth: sizeOf(columns), initialHeight: sizeOf(rows) };
}
