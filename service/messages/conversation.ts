import type { AssociatedDoctor, DoctorStatus } from '../../src/doctors';
import type { ThreadMessage } from '../../src/messages';
import { inLanguage, type Text } from '../demo/texts';
import { type Connection, connectionsOf } from '../doctors/connections';
import { begin } from '../doctors/prepared';
import { markSent } from '../documents/mark-sent';
import { collection } from '../entities/kinds';
import { Refusal } from '../http/refusal';
import { changeTime, type Entity, type Patient } from '../world';
import type { Card, Scene } from './cards/card';
import { missedCall, summaryOf } from './summary';

export type StoredMessage = Entity & ThreadMessage;

export type MessageFields = Partial<ThreadMessage>;

const ACCEPTED = 2;
const TAKEN = 7;
const TAKEN_REQUEST = 2;

const isAnswer = ({ conclusion, isSystemMessageCard, message }: MessageFields) =>
  Boolean(conclusion || (message && !isSystemMessageCard));

/** Conversation of a patient with a doctor or a group. */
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

  /** Returns whether a doctor has accepted the conversation. */
  get isAnswered(): boolean {
    return this.doctor.status === ACCEPTED || this.doctor.status === TAKEN;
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
    markSent(this.patient, fields.images);
    return this.#add({
      ...fields,
      userId: id,
      isOutgoing: true,
      // Omitted in private conversations, because the application would show the patient's message as the doctor's.
      ...(this.share.isGroupChat && { messageSender: { userId: id } }),
    });
  }

  addTheirs(fields: MessageFields): StoredMessage {
    const { doctorId } = this.doctor;
    return this.#add({
      userId: doctorId,
      ...(this.share.isGroupChat && doctorId && { messageSender: { userId: doctorId, isDoctor: true } }),
      ...fields,
      isOutgoing: false,
    });
  }

  /** Returns a text in the patient's language. */
  say(value: Text): string {
    return inLanguage(value, this.patient.language);
  }

  addCard(card: Card, fields: MessageFields = {}): StoredMessage {
    const { patient, share } = this;
    const scene: Scene = { patient, share, date: new Date().toISOString(), say: (value) => this.say(value) };
    return this.addTheirs({ ...card.write(scene), ...fields });
  }

  /** Notifies the patient's open pages of a message, or of another change in the conversation. */
  announce(message?: StoredMessage): void {
    const type = !message || message.isSystemMessageCard ? 'information_message' : 'message';
    this.patient.push({
      type,
      shareId: this.share._id,
      ...(message && { messageId: message._id }),
      // Prevents a pop-up if there is nothing new to read, because the pop-up would repeat the last message.
      ...(!(message && this.#isNews(message)) && { disableInAppPopup: true }),
    });
  }

  /** Runs `work`, an action of the doctor, after a delay. Nothing happens if a test has set `answerTime` to 0. */
  later(work: () => void, answerTimes = 1): void {
    const { answerTime } = this.patient;
    const isOpen = () => connectionsOf(this.patient).includes(this.share);
    if (answerTime) setTimeout(() => isOpen() && work(), answerTime * answerTimes).unref();
  }

  /** Assigns a doctor to a conversation that nobody has taken yet. Until then, `this.doctor` has only fields such as
   *  `unreadMessages`, which are kept. */
  takeOver(doctor: AssociatedDoctor, status: DoctorStatus): void {
    const dateStatusUpdated = changeTime();
    this.changeShare({
      requestStatus: TAKEN_REQUEST,
      associatedDoctor: { ...this.doctor, ...doctor, status, dateStatusUpdated },
    });
  }

  /** Marks everything that was written so far as read by the doctor. */
  markSeen(): void {
    const lastSeenMessageDate = changeTime();
    this.changeShare({ lastSeenMessageDate });
    this.patient.push({ type: 'seenMessages', shareId: this.share._id, lastSeenMessageDate });
  }

  /** Returns whether a message counts as unread and appears as a pop-up. If `summaryOf` returns an empty text, the
   *  message contains only data for the application. */
  #isNews(message: StoredMessage): boolean {
    return !message.isOutgoing && summaryOf(message, this.patient.language) !== '';
  }

  /** Returns true if this message says that a call has stopped ringing, the call wasn't answered, and no other message
   *  with a text came after the call. The list of conversations then shows "Missed call". */
  #endsMissed({ callId, callRequestEnd }: StoredMessage): boolean {
    const last = this.messages.findLast((message) => summaryOf(message, this.patient.language));
    return Boolean(callRequestEnd && callId && last?.callId === callId && !last.callConnected);
  }

  #add(fields: MessageFields): StoredMessage {
    begin(this.share);
    // Each message needs a date of its own, because the application requests pages of messages by date.
    const date = changeTime();
    const message = collection(this.patient, 'message').add({
      ...fields,
      shareId: this.share._id,
      date,
    }) as StoredMessage;
    const { unreadMessages = 0, lastMessageText } = this.doctor;
    this.changeShare({
      ...(!message.isOutgoing && isAnswer(message) && { dateAnswered: date }),
      associatedDoctor: {
        ...this.doctor,
        lastMessageText: this.#endsMissed(message)
          ? this.say(missedCall)
          : summaryOf(message, this.patient.language) || lastMessageText,
        lastMessageDate: date,
        unreadMessages: unreadMessages + (this.#isNews(message) ? 1 : 0),
      },
    });
    return message;
  }
}
