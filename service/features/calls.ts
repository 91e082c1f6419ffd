import { collection } from '../entities/kinds';
import { Refusal } from '../http/refusal';
import type { Feature } from '.';

export const calls: Feature = (app) => {
  /** What a page needs to take the call that a notification told of. */
  app.get<{ Params: { shareId: string; messageId: string } }>(
    '/api/v1/getVideoCallMessage/:shareId/:messageId',
    ({ patient, params }) => {
      const dbThread = collection(patient, 'share').find(params.shareId);
      const originalMessage = collection(patient, 'message').find(params.messageId);
      if (!dbThread || originalMessage?.shareId !== dbThread._id) throw new Refusal(404, 'There is no such call.');
      return { dbThread, originalMessage };
    },
  );
};
