import type { Chart } from '../../../widgets/charts/chart';

/** Returns the series that the legend names. `place`: index among the series without a colour of their own, on which
 *  the colour depends. Series with a name in brackets are left out, because they only help to read the chart. */
export const legendOf = ({ series }: Chart): { name: string; place: number }[] =>
  series
    .filter(({ color }) => !color)
    .map(({ name }, place) => ({ name, place }))
    .filter(({ name }) => !name.startsWith('['));
