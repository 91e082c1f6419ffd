import type { AssociatedDoctor } from '../../src/doctors';
import type { ThreadMessage } from '../../src/messages';
import { type Connection, connectionsOf } from '../doctors/connections';
import { collection } from '../entities/kinds';
import { Refusal } from '../http/refusal';
import { changeTime, type Entity, type Patient } from '../world';
import { summaryOf } from './summary';

export type StoredMessage = Entity & ThreadMessage;

export type MessageFields = Partial<ThreadMessage>;

/** What a patient and a doctor, or a group, write to each other. */
export class Conversation {
  private constructor(
    readonly patient: Patient,
    readonly share: Connection,
  ) {}

  static find(patient: Patient, shareId: unknown): Conversation {
    const share = connectionsOf(patient).find(({ _id }) => _id === shareId);
    if (!share) throw new Refusal(404, 'There is no such conversation.');
    return new Conversation(patient, share);
  }

  get doctor(): AssociatedDoctor {
    return this.share.associatedDoctor ?? {};
  }

  get messages(): StoredMessage[] {
    return (this.patient.records('message') as StoredMessage[]).filter(({ shareId }) => shareId === this.share._id);
  }

  message(id: unknown): StoredMessage {
    const found = this.messages.find(({ _id }) => _id === id);
    if (!found) throw new Refusal(404, 'There is no such message.');
    return found;
  }

  changeShare(fields: Partial<Connection>): Connection {
    return collection(this.patient, 'share').update(this.share, fields) as Connection;
  }

  changeMessage(message: StoredMessage, fields: MessageFields): StoredMessage {
    return collection(this.patient, 'message').update(message, { ...fields }) as StoredMessage;
  }

  addOwn(fields: MessageFields): StoredMessage {
    const { id } = this.patient;
    return this.#add({
      ...fields,
      userId: id,
      isOutgoing: true,
      // On a private message it would change whose it is.
      ...(this.share.isGroupChat && { messageSender: { userId: id } }),
    });
  }

  /** In a group another doctor than the first may write. */
  addTheirs(fields: MessageFields, doctorId = this.doctor.doctorId): StoredMessage {
    return this.#add({
      userId: doctorId,
      ...(this.share.isGroupChat && doctorId && { messageSender: { userId: doctorId, isDoctor: true } }),
      ...fields,
      isOutgoing: false,
    });
  }

  /** Tells the patient's open pages. */
  announce({ _id, isSystemMessageCard }: StoredMessage): void {
    const type = isSystemMessageCard ? 'information_message' : 'message';
    this.patient.push({ type, shareId: this.share._id, messageId: _id });
  }

  /** The doctor has read everything so far. */
  markSeen(): void {
    const lastSeenMessageDate = changeTime();
    this.changeShare({ lastSeenMessageDate });
    this.patient.push({ type: 'seenMessages', shareId: this.share._id, lastSeenMessageDate });
  }

  #add(fields: MessageFields): StoredMessage {
    // Pages of messages are asked for by date: no two may have the same.
    const date = changeTime();
    const message = collection(this.patient, 'message').add({
      ...fields,
      shareId: this.share._id,
      date,
    }) as StoredMessage;
    const { unreadMessages = 0 } = this.doctor;
    this.changeShare({
      associatedDoctor: {
        ...this.doctor,
        lastMessageText: summaryOf(message, this.patient.language) || this.doctor.lastMessageText,
        lastMessageDate: date,
        unreadMessages: message.isOutgoing ? unreadMessages : unreadMessages + 1,
      },
    });
    return message;
  }
}
