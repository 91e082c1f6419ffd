import type { Share } from '../../../src/doctors';
import type { ThreadMessage } from '../../../src/messages';
import { markSent } from '../../documents/mark-sent';
import { type CardName, cards } from '../../messages/cards';
import type { Scene } from '../../messages/cards/card';
import type { StoredMessage } from '../../messages/conversation';
import type { Finding } from '../../messages/findings/finding';
import { newId, type Patient } from '../../world';
import { directory } from '../directory';
import { daysAgo, inLanguage, text } from '../texts';

interface Line {
  isOwn?: boolean;
  /** in a group, the code of the doctor who writes */
  code?: string;
  write(scene: Scene): Partial<ThreadMessage>;
}

/** Messages of one day. */
export interface Day {
  /** number of days before today */
  ago: number;
  /** hour of the last message */
  hour?: number;
  lines: Line[];
}

type Words = Parameters<typeof text>;

export const me = (...words: Words): Line => ({ isOwn: true, write: ({ say }) => ({ message: say(text(...words)) }) });

export const they = (...words: Words): Line => ({ write: ({ say }) => ({ message: say(text(...words)) }) });

export const sends = (card: CardName, fields: Partial<ThreadMessage> = {}, finding?: Finding): Line => ({
  write: (scene) => ({ ...cards[card].write({ ...scene, finding }), ...fields }),
});

/** Returns a message of the patient that isn't only a text. */
export const iSend = (write: Line['write']): Line => ({ isOwn: true, write });

/** Marks a card as answered: the patient has sent the form or the video that the card asks for. */
export const answered = ({ write, ...line }: Line): Line => ({
  ...line,
  write(scene) {
    const fields = write(scene);
    return { ...fields, customMessageData: { ...fields.customMessageData, formSent: true, videoResponseSent: true } };
  },
});

/** Returns a message from another doctor of the group. */
export const by = (code: string, line: Line): Line => ({ ...line, code });

const PAUSE = 7 * 60_000;

/** Writes a story into a conversation, the oldest message first. Each message gets a time of its own. */
export function tell(patient: Patient, share: Share & { _id: string }, days: Day[]): StoredMessage[] {
  const messages: StoredMessage[] = [];
  for (const { ago, hour = 8, lines } of days) {
    const end = Date.parse(daysAgo(ago, hour));
    for (const [index, { isOwn = false, code, write }] of lines.entries()) {
      const date = new Date(end - (lines.length - 1 - index) * PAUSE).toISOString();
      const say: Scene['say'] = (value) => inLanguage(value, patient.language);
      const doctorId = code ? directory.get(code)!.doctorId : share.associatedDoctor?.doctorId;
      const userId = isOwn ? patient.id : doctorId;
      const message: StoredMessage = {
        userId,
        ...(share.isGroupChat && userId && { messageSender: { userId, ...(!isOwn && { isDoctor: true }) } }),
        ...write({ patient, share, date, say }),
        _id: newId(),
        shareId: share._id,
        isOutgoing: isOwn,
        date,
        dateCreated: date,
        dateUpdated: date,
      };
      if (isOwn) markSent(patient, message.images);
      messages.push(message);
      // Added before the next card is written, because the doctor's cards depend on the messages before them.
      patient.records('message').push(message);
    }
  }
  return messages;
}
