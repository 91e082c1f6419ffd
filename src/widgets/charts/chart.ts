/** One line, area or row of columns. */
export interface ChartSeries {
  name: string;
  /** A line unless said otherwise. */
  kind?: 'line' | 'area' | 'column';
  /** one for each point; null leaves a gap */
  values: readonly (number | null)[];
  /** what is said of each point; its value and unit unless given */
  notes?: readonly string[];
  /** What each point is called under the finger, before its note. Series without it then say nothing there. */
  tips?: readonly string[];
  /** a colour of the theme, such as "--color-line"; unless given, the next one of the chart */
  color?: string;
  /** Belongs to the series before, and has its colour: only the points differ. */
  isPaired?: boolean;
}

/** The time that a chart shows. */
export interface ChartPeriod {
  start: Date;
  end: Date;
  /** the moment (ms) of each point */
  times: readonly number[];
}

export interface Chart {
  /** what it shows */
  name: string;
  /** of the points, oldest first */
  labels: readonly string[];
  /** They stand in the table and under the finger only. */
  hasNoLabels?: boolean;
  /** Points then stand as far apart as their moments; otherwise evenly, each above its label. */
  period?: ChartPeriod;
  series: readonly ChartSeries[];
  scale: ChartScale;
  /** What the table says, where lines are drawn through more or fewer points. */
  table?: Pick<Chart, 'labels' | 'series'>;
}

export interface ChartScale {
  min: number;
  max: number;
  /** from one line of the grid to the next, beginning at `min` */
  step: number;
  /** of the values: "kg", "%" */
  unit?: string;
  /** Only the lines are seen. */
  hasNoNumbers?: boolean;
}
