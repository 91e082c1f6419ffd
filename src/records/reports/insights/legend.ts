import type { Chart } from '../../../widgets/charts/chart';

/** The series that a legend names, each with its place among those that have a colour of the theme. Names in brackets are
 *  there for orientation. */
export const legendOf = ({ series }: Chart): { name: string; place: number }[] =>
  series
    .filter(({ color }) => !color)
    .map(({ name }, place) => ({ name, place }))
    .filter(({ name }) => !name.startsWith('['));
