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
  /** The moment (ms) of each point. Without them the points stand evenly. */
  times?: readonly number[];
}

export interface Chart {
  /** what it shows */
  name: string;
  /** of the points, oldest first */
  labels: readonly string[];
  /** Its ends stand below in place of the labels, which are in the table and under the finger. */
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
  /** what stands beside single lines in place of the numbers */
  words?: Readonly<Record<number, string>>;
}
