import { texts } from './texts';
import type { TextTable } from './texts/english';

export function installTexts(table: TextTable): void {
  Object.assign(texts, table);
}
