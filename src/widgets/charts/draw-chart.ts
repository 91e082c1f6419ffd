/*
 * Turns the description of a chart into a Chart.js configuration and shows it on a canvas. Each
 * call of `drawChart` builds the whole configuration anew, and then creates a drawing or hands the
 * data and options to the one that Chart.js knows for this canvas. No drawing is remembered here.
 * Colours and font are read from the page during the call, so a change of theme shows only after
 * the next call.
 */
import {
  BarController,
  BarElement,
  CategoryScale,
  type ChartConfiguration,
  type ChartDataset,
  Chart as Drawing,
  Filler,
  LinearScale,
  LineController,
  LineElement,
  PointElement,
  Tooltip,
} from 'chart.js';
import { acrossAxis, valueAxis } from './axes';
import type { Chart, ChartSeries } from './chart';
import { pointMark } from './series-marks';
import { colorNow, seriesPaint } from './theme-colors';
import { tipOf } from './value-text';

// Chart.js throws an error if a chart uses a controller, scale or element that isn't registered.
// Without `Filler`, areas would stay unfilled.
Drawing.register(
  BarController,
  BarElement,
  CategoryScale,
  Filler,
  LinearScale,
  LineController,
  LineElement,
  PointElement,
  Tooltip,
);

type Points = (number | null)[] | { x: number; y: number | null }[];
type Configuration = ChartConfiguration<'line' | 'bar', Points, string>;
type Dataset = ChartDataset<'line' | 'bar', Points>;

/** Draws a chart on the canvas, or updates the one that is already there. */
export function drawChart(canvas: HTMLCanvasElement, chart: Chart): void {
  // The chart's texts get the page's font size, which includes the phone's setting for large text.
  const { fontFamily: family, fontSize } = getComputedStyle(canvas);
  // These defaults are shared by all drawings of the page. `parseFloat` drops the unit, so
  // "17.6px" becomes 17.6.
  Object.assign(Drawing.defaults.font, { family, size: Number.parseFloat(fontSize) });
  const configuration = configure(canvas, chart);
  // Chart.js refuses a second drawing on a canvas that is in use, so an existing one must be
  // updated or destroyed first.
  const drawing = Drawing.getChart(canvas);
  if (!drawing) {
    new Drawing(canvas, configuration);
    return;
  }
  // The type needn't be replaced, because `configure` sets "line" for every chart and columns
  // carry their own type in their dataset.
  Object.assign(drawing, { data: configuration.data, options: configuration.options });
  drawing.update('none');
}

export const removeChart = (canvas: HTMLCanvasElement): void => Drawing.getChart(canvas)?.destroy();

function configure(canvas: HTMLCanvasElement, chart: Chart): Configuration {
  const { labels, scale, series } = chart;
  const colorOf = (name: string) => colorNow(canvas, `var(${name})`);
  const hasTips = series.some(({ tips }) => tips);
  const plain = series.filter(({ color }) => !color);
  // Keeps the last colour for the paired series that follow, so the series must be handled in
  // order.
  let own = '';
  const datasets = series.map((entry) => {
    // Is -1 for a series with its own colour; `pointMark` then returns no shape and filled points.
    // A paired series without a colour still takes a place: of three such series with the second
    // one paired, the places are 0, 1 and 2. The pair shares the first colour, with filled and
    // hollow circles, and the third series gets the third colour.
    const place = plain.indexOf(entry);
    if (!entry.isPaired) own = entry.color ? colorOf(entry.color) : colorNow(canvas, seriesPaint(place));
    return datasetOf(entry, chart, own, place, colorOf('--color-surface'));
  });
  return {
    type: 'line',
    data: { labels: [...labels], datasets },
    options: {
      animation: false,
      maintainAspectRatio: false,
      // A finger anywhere on the chart selects the nearest point.
      interaction: { mode: 'index', axis: 'x', intersect: false },
      layout: { padding: { top: 8, right: 8 } },
      scales: { x: acrossAxis(chart, colorOf), y: valueAxis(scale, colorOf) },
      plugins: {
        tooltip: {
          backgroundColor: colorOf('--ion-text-color'),
          titleColor: colorOf('--color-surface'),
          bodyColor: colorOf('--color-surface'),
          titleFont: { weight: 'normal' },
          bodyFont: { weight: 'bold' },
          displayColors: false,
          padding: 10,
          // There is one dataset for each series, in the same order, so `datasetIndex` is also the
          // place in `series`.
          filter: ({ datasetIndex }) => !hasTips || Boolean(series[datasetIndex]?.tips),
          callbacks: {
            // All items belong to the same point, so the first one is enough. There is none if the
            // filter left out everything.
            title: ([item]) => (item ? labels[item.dataIndex] : ''),
            label: ({ dataIndex, datasetIndex }) => tipOf(chart, datasetIndex, dataIndex),
          },
        },
      },
    },
  };
}

function datasetOf(series: ChartSeries, chart: Chart, color: string, place: number, ground: string): Dataset {
  const { kind = 'line', name, values } = series;
  const times = chart.period?.times;
  // `times` needs an entry for each value. Without times, the values are copied, because Chart.js
  // attaches listeners to the array that it gets.
  const data = times ? values.map((y, index) => ({ x: times[index]!, y })) : [...values];
  const isArea = kind === 'area';
  // Areas are half transparent, because a line of the same colour in front of them would be invisible.
  const backgroundColor = isArea ? color.replace(/^rgb\((.+)\)$/, 'rgba($1, 0.5)') : color;
  // Areas have the higher `order`, so they are drawn behind lines and columns.
  const common = { label: name, data, backgroundColor, borderColor: color, order: isArea ? 1 : 0 };
  if (kind === 'column') return { ...common, type: 'bar', maxBarThickness: 40 };
  const mark = pointMark(place);
  return {
    ...common,
    type: 'line',
    // Without clipping, points at the edges are fully visible.
    clip: false,
    fill: isArea,
    cubicInterpolationMode: 'monotone',
    borderWidth: isArea ? 0 : 2.5,
    pointRadius: isArea ? 0 : 4,
    pointHoverRadius: 6,
    pointBorderWidth: 2,
    pointHoverBorderWidth: 2,
    pointBackgroundColor: mark.isHollow ? ground : color,
    pointStyle: mark.shape,
    pointHitRadius: 24,
  };
}
