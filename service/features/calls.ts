import { doctorPage } from '../calls/doctor-page/page';
import { endCall } from '../calls/end-call';
import { collection } from '../entities/kinds';
import { Refusal } from '../http/refusal';
import { sendPage } from '../site/document';
import type { Feature } from '.';

export const calls: Feature = (app, world) => {
  /** Returns the message and the conversation of a call, so that a page opened from a notification can accept the
   *  call. */
  app.get<{ Params: { shareId: string; messageId: string } }>(
    '/api/v1/getVideoCallMessage/:shareId/:messageId',
    ({ patient, params }) => {
      const dbThread = collection(patient, 'share').find(params.shareId);
      const originalMessage = collection(patient, 'message').find(params.messageId);
      if (!dbThread || originalMessage?.shareId !== dbThread._id) throw new Refusal(404, 'There is no such call.');
      return { dbThread, originalMessage };
    },
  );

  /** Page with the doctor's side of a call, for tests and for trying calls by hand. */
  app.get('/doctor-call', (_request, reply) => sendPage(reply, doctorPage));

  app.post<{ Params: { callId: string } }>('/doctor-call/:callId/end', ({ params: { callId } }) => {
    endCall(world, callId);
    return {};
  });
};
