import type { TextTable } from './texts/english';

/** The start of the home page brings only the texts that it reads itself: on a slow line it waits for nothing else. The
 *  whole table arrives before any code that comes later (`build/lazy-files/load.ts`). */
export const lateTexts: {
  /** of the file that holds the table */
  address?: string;
  install?: (table: TextTable) => void;
} = {};
