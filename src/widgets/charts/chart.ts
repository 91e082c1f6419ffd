/** One line, area or row of columns of a chart. */
export interface ChartSeries {
  name: string;
  /** "line" by default */
  kind?: 'line' | 'area' | 'column';
  /** one value for each point; null leaves a gap */
  values: readonly (number | null)[];
  /** text of each point in the table and the tooltip; by default its value and unit */
  notes?: readonly string[];
  /** Names of the points, which the tooltip shows before the notes. If one series of a chart has `tips`, the tooltip
   *  leaves out all series without `tips`. */
  tips?: readonly string[];
  /** colour of the theme, such as "--color-line"; by default the next colour of the chart's own list */
  color?: string;
  /** true if the series has the same colour as the series before it, and differs only in how its points are drawn */
  isPaired?: boolean;
}

/** Period that the chart covers. */
export interface ChartPeriod {
  start: Date;
  end: Date;
  /** time of each point in milliseconds; without it the points are evenly spaced */
  times?: readonly number[];
}

export interface Chart {
  /** accessible name of the chart */
  name: string;
  /** labels of the points, oldest first */
  labels: readonly string[];
  /** period whose start and end replace the labels below the chart */
  period?: ChartPeriod;
  series: readonly ChartSeries[];
  scale: ChartScale;
  /** Points for the table that the user can open below the chart. Set only if the table should list more or fewer
   *  points than the chart shows. */
  table?: Pick<Chart, 'labels' | 'series'>;
}

export interface ChartScale {
  min: number;
  max: number;
  /** distance between the lines of the grid, which begin at `min` */
  step: number;
  /** unit of the values, such as "kg" or "%" */
  unit?: string;
  /** texts that replace the numbers beside the lines of the grid, by the number that they replace */
  words?: Readonly<Record<number, string>>;
}
