import type { TextTable } from './texts/english';

/** Lazy loading of texts, for slow connections. The first download of the home page contains only the texts that its
 *  code needs. When the page needs more code, `build/lazy-files/load.ts` also loads the whole table. */
export const lateTexts: {
  /** address of the file with the whole table */
  address?: string;
  install?: (table: TextTable) => void;
} = {};
