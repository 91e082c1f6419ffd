import type { TextTable } from './texts/english';

/** The home page starts with only some texts. `build/lazy-files/load.ts` loads the whole table later. */
export const lateTexts: {
  /** address of the file with the whole table */
  address?: string;
  install?: (table: TextTable) => void;
} = {};
