import { rash } from '../messages/findings/rash';
import type { Patient } from '../world';
import { addFurtherConversations } from './connections';
import { type Illness, symptom } from './illnesses/illness';
import { martha } from './illnesses/martha';
import { giveIllnesses } from './illnesses/write';
import { text } from './texts';

/** Condition that began yesterday and has no name yet. */
const unnamed: Illness = {
  name: text(''),
  course: [[1, 3]],
  symptoms: [
    symptom(text('Sore throat', 'Halsschmerzen', 'Възпалено гърло'), [[1, 3]]),
    symptom(text('Fever', 'Fieber', 'Висока температура'), [[1, 2]]),
  ],
  items: [],
};

/** Rash about which the patient has asked the service's own doctors. */
const onForearm: Illness = {
  name: rash.name,
  course: [[36, 2]],
  symptoms: [symptom(text('Itching', 'Juckreiz', 'Сърбеж'), [[36, 2]])],
  items: [],
};

/** Adds further conversations and illnesses, so that people who try the demo see all kinds of them. */
export function showMore(patient: Patient): void {
  addFurtherConversations(patient);
  giveIllnesses(patient, [...martha, onForearm, unnamed], patient.language);
}
