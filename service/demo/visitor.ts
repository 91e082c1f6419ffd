import type { Patient } from '../world';
import { addFurtherConversations } from './connections';
import { type Illness, symptom } from './illnesses/illness';
import { martha } from './illnesses/martha';
import { giveIllnesses } from './illnesses/write';
import { text } from './texts';

/** Began yesterday, and nobody knows yet what it is. */
const unnamed: Illness = {
  name: text(''),
  course: [[1, 3]],
  symptoms: [
    symptom(text('Sore throat', 'Halsschmerzen', 'Възпалено гърло'), [[1, 3]]),
    symptom(text('Fever', 'Fieber', 'Висока температура'), [[1, 2]]),
  ],
  items: [],
};

/** For somebody who looks around: more of everything that there is to see. */
export function showMore(patient: Patient): void {
  addFurtherConversations(patient);
  giveIllnesses(patient, [...martha, unnamed], patient.language);
}
