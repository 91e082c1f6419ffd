import type { Chart } from '../../../widgets/charts/chart';

/** Returns the series for the legend. `place`: index that gives a series its colour. Series with a colour of their own
 *  or a name in brackets are left out, such as the area "[Condition]" behind the lines. */
export const legendOf = ({ series }: Chart): { name: string; place: number }[] =>
  series
    .filter(({ color }) => !color)
    .map(({ name }, place) => ({ name, place }))
    .filter(({ name }) => !name.startsWith('['));
