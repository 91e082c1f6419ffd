export { installTexts } from './install-texts';
export { texts } from './texts';
export type { TextTable } from './texts/english';
