import type { Chart } from '../../../widgets/charts/chart';

/** Returns the entries of the chart's legend. `place` is the number by which the chart chooses a series' colour. Series
 *  whose name begins with "[" don't appear in the legend, but they use up a colour, so they are counted, too. */
export const legendOf = ({ series }: Chart): { name: string; place: number }[] =>
  series
    .filter(({ color }) => !color)
    .map(({ name }, place) => ({ name, place }))
    .filter(({ name }) => !name.startsWith('['));
