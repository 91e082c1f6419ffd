import { askScript } from '../../../toolkit';
import type { PreparedMessage } from '../../model/prepared-message';
import type { ThreadRecord } from '../../model/thread-record';

/** A button that the script of an edition adds to cards. */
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

/** Without an answer of the edition's condition nobody knows whom it is for. */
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
