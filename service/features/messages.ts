import type { ThreadMessage } from '../../src/messages';
import { requireKey } from '../http/visitor';
import { Conversation } from '../messages/conversation';
import { letDoctorAnswer } from '../messages/doctor';
import type { Feature } from '.';

/** What patients do in their conversations. The messages themselves are read like all records. */
export const messages: Feature = (app) => {
  app.post<{ Body: Partial<ThreadMessage> }>('/api/v1/newMessage', (request) => {
    requireKey(request);
    const { shareId, ...fields } = request.body;
    const conversation = Conversation.find(request.patient, shareId);
    const message = conversation.addOwn(fields);
    letDoctorAnswer(conversation, message);
    return { message, thread: conversation.share };
  });
};
