import type { FastifyInstance } from 'fastify';
import { connectionsOf } from '../doctors/connections';
import { Refusal } from '../http/refusal';
import { type CardName, cards } from '../messages/cards';
import { Conversation, type MessageFields, type StoredMessage } from '../messages/conversation';
import type { Patient } from '../world';

/** Messages that a test wants a doctor to write. */
export interface DoctorWrites {
  /** id of the conversation; by default the first one */
  shareId?: string;
  /** kind of card; by default a text message */
  kind?: CardName;
  /** fields that override the default ones of the message */
  fields?: MessageFields;
  /** number of messages, by default one; if there are several, their texts are numbered */
  count?: number;
  /** The patient's open pages aren't notified. */
  isSilent?: boolean;
}

const LONGEST = 10_000;

export function conversationControl(app: FastifyInstance, known: (id: string) => Patient): void {
  app.post<{ Params: { id: string }; Body: DoctorWrites }>('/control/patients/:id/messages', ({ params, body }) => {
    const patient = known(params.id);
    const { shareId = connectionsOf(patient)[0]?._id, kind, fields = {}, count = 1, isSilent } = body;
    if (kind && !Object.hasOwn(cards, kind))
      throw new Refusal(400, `There is no card "${kind}", but ${Object.keys(cards).join(', ')}.`);
    const conversation = Conversation.find(patient, shareId);
    const { message = 'Hello' } = fields;
    const written = Array.from(
      { length: Math.min(count, LONGEST) },
      (_, index): StoredMessage =>
        kind
          ? conversation.addCard(cards[kind], fields)
          : conversation.addTheirs({ ...fields, message: count > 1 ? `${message} ${index + 1}` : message }),
    );
    if (!isSilent) conversation.announce(written.at(-1)!);
    return written;
  });
}
