import type { PreparedMessage } from './prepared-message';

/** Press on a button of a card. The card may be drawn by the application or by a clinic's template. */
export interface CardPress {
  data: PreparedMessage;
  preventDefault?(): void;
}
