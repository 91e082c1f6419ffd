import type { Chart } from '../../../widgets/charts/chart';

/** `place`: index that gives a series its colour, counted among all series without a colour of their own. */
export const legendOf = ({ series }: Chart): { name: string; place: number }[] =>
  series
    .filter(({ color }) => !color)
    .map(({ name }, place) => ({ name, place }))
    .filter(({ name }) => !name.startsWith('['));
