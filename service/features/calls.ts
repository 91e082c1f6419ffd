import { doctorPage } from '../calls/doctor-page/page';
import { endCall } from '../calls/end-call';
import { collection } from '../entities/kinds';
import { Refusal } from '../http/refusal';
import { sendPage } from '../site/document';
import type { Feature } from '.';

export const calls: Feature = (app, world) => {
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

  /** The doctor's end of a call, for tests and for who wants to see it. */
  app.get('/doctor-call', (_request, reply) => sendPage(reply, doctorPage));

  app.post<{ Params: { callId: string } }>('/doctor-call/:callId/end', ({ params: { callId } }) => {
    endCall(world, callId);
    return {};
  });
};
