import type { Share } from '../../../src/doctors';
import { type Entity, newId, type Patient } from '../../world';
import { documentWith } from '../documents';
import { daysAgo, inLanguage } from '../texts';
import { everydayTalks } from './everyday';

export const YEARS = 9;
const MESSAGES = 3000;
/** Number of days between the last short conversation and today. Later messages come from other stories. */
const LAST = 40;
const PAUSE = 11 * 60_000;

const talkLength = everydayTalks.flat().length / everydayTalks.length;
const daysBetween = (YEARS * 365 - LAST) / (MESSAGES / talkLength);

/** Returns values that change from one conversation to the next, but never so much that a doctor would have to
 *  react. */
const valuesOf = (talk: number, language: string): Record<string, string> => ({
  pressure: `${112 + ((talk * 7) % 23)}/${70 + ((talk * 5) % 13)}`,
  temperature: new Intl.NumberFormat(language, { minimumFractionDigits: 1 }).format(37.3 + ((talk * 3) % 7) / 10),
  days: String(2 + ((talk * 11) % 9)),
});

/** Adds 3000 messages of short conversations over several years. They are created when the patient's messages are first
 *  read. */
export function addYears(patient: Patient, share: Share & { _id: string }): void {
  const doctorId = share.associatedDoctor?.doctorId;
  const { language } = patient;
  patient.addOlder('message', () => {
    const picture = documentWith(patient, 'IMG_20480.jpg');
    const messages: Entity[] = [];
    for (let talk = 0; messages.length < MESSAGES; talk++) {
      const values = valuesOf(talk, language);
      const start = Date.parse(daysAgo(Math.round(YEARS * 365 - talk * daysBetween), 9 + (talk % 8)));
      for (const [index, line] of everydayTalks[(talk * 5) % everydayTalks.length]!.entries()) {
        const date = new Date(start + index * PAUSE).toISOString();
        const isOutgoing = index % 2 === 0;
        messages.push({
          _id: newId(),
          shareId: share._id,
          date,
          dateCreated: date,
          dateUpdated: date,
          isOutgoing,
          userId: isOutgoing ? patient.id : doctorId,
          message: inLanguage(line, language).replace(/\{(\w+)\}/g, (_, name) => values[name]!),
          // The conversations go through 11 topics in turn. Conversation 4 is about a red spot, and so is every
          // eleventh after it. The patient sends a picture in every third of these, so in one of 33 conversations.
          ...(picture && index === 0 && talk % 33 === 4 && { images: [picture] }),
        });
      }
    }
    return messages.slice(0, MESSAGES);
  });
}
