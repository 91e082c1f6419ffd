import { lineIcons } from '../../parts/icons';

/** Paths of icons that are drawn as lines, in a `viewBox` of 24 by 24. */
export const reportIcons = {
  history: lineIcons.history,
  insights: lineIcons.insights,
  density: 'M4 20h16M6.5 16.5v-4M12 16.5V5M17.5 16.5V9',
  frequency: 'M4 4v16M7.5 7h11M7.5 12h7M7.5 17h4',
  efficiency: 'M12 4.2l2.4 4.9 5.4.8-3.9 3.8.9 5.4-4.8-2.6-4.8 2.6.9-5.4-3.9-3.8 5.4-.8z',
  options: 'M4 7h9M17 7h3M4 17h3M11 17h9M15 4.8v4.4M9 14.8v4.4',
};
