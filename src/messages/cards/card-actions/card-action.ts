import { askScript } from '../../../toolkit';
import type { PreparedMessage } from '../../model/prepared-message';
import type { ThreadRecord } from '../../model/thread-record';

/** Button that the script of a clinic's edition adds to cards. */
export interface CardAction {
  text: string;
  cssClass?: string;
  hidden?(record: object, doctor?: object): boolean;
  onClick?(event: object, card: PreparedMessage, thread: ThreadRecord): void;
}

declare module '../../model/prepared-message' {
  interface PreparedMessage {
    prescriptionActions?: CardAction[];
  }
}

/** Returns whether the card shows this button. If the script's `hidden` function fails, the button is hidden, because
 *  it may be meant for other patients. */
export const isOffered = ({ hidden }: Pick<CardAction, 'hidden'>, record: object, doctor?: object): boolean =>
  askScript(
    () => !hidden?.(record, doctor),
    () => false,
  );

export type CardActionType = 'prescriptionAction' | 'aptAction';

export const actionsOf = (card: PreparedMessage, type?: string): CardAction[] => {
  if (type === 'prescriptionAction') return card.prescriptionActions ?? [];
  return (type === 'aptAction' && card.aptData?.aptActions) || [];
};
