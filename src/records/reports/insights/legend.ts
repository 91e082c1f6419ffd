import type { Chart } from '../../../widgets/charts/chart';

/** Returns the entries of the chart's legend. `place` is the number by which the chart chooses a series' colour. Series
 *  with their own `color` are neither listed nor counted. Other series whose name begins with "[" aren't listed, but
 *  they are counted, because the chart chooses a colour for them, too. */
export const legendOf = ({ series }: Chart): { name: string; place: number }[] =>
  series
    .filter(({ color }) => !color)
    .map(({ name }, place) => ({ name, place }))
    .filter(({ name }) => !name.startsWith('['));
