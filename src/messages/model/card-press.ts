import type { PreparedMessage } from './prepared-message';

/** A press on a button of a card, also of an edition's card. */
export interface CardPress {
  data: PreparedMessage;
  preventDefault?(): void;
}
