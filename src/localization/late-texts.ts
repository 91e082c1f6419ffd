import type { TextTable } from './texts/english';

/** Lazy loading of texts: the first download of the home page has only the texts that it reads itself, to be quick on a
 *  slow connection. The whole table arrives before any code that is loaded later (`build/lazy-files/load.ts`). */
export const lateTexts: {
  /** address of the file with the whole table */
  address?: string;
  install?: (table: TextTable) => void;
} = {};
