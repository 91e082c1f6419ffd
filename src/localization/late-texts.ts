import type { TextTable } from './texts/english';

/** Lazy loading of texts. To be quick on a slow connection, the first download of the home page contains only the texts
 *  that the first code needs. `build/lazy-files/load.ts` loads all texts together with the next code that the page
 *  needs. */
export const lateTexts: {
  /** address of the file with the whole table */
  address?: string;
  install?: (table: TextTable) => void;
} = {};
