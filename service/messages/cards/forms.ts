import type { BotSummary, CompletedMedicalForm } from '../../../src/assistant';
import type { ThreadMessage } from '../../../src/messages';
import { type Text, text } from '../../demo/texts';
import { newId } from '../../world';
import type { Card, Scene } from './card';

const FORM_ID = 'headache';
const FORM = text('Sleep and headaches', 'Schlaf und Kopfschmerzen', 'Сън и главоболие');

const request = ({ share, say }: Scene, messageTemplateId: string) => ({
  customMessageData: {
    messageTemplateId,
    medicalFormId: FORM_ID,
    formName: say(FORM),
    formRequestingDoctorId: share.associatedDoctor?.doctorId,
    formSent: false,
  },
});

export const questionnaire: Card = {
  words: text('questionnaire', 'fragebogen', 'въпросник'),
  write: (scene) => request(scene, 'medical-form-request-card'),
};

export const chatQuestionnaire: Card = {
  write: (scene) => request(scene, 'medical-form-request-card-chat'),
};

const SLEEP = text('How many hours do you sleep?', 'Wie viele Stunden schlafen Sie?', 'Колко часа спите?');
const HOW_OFTEN = text(
  'How often did your head ache last month?',
  'Wie oft hatten Sie im letzten Monat Kopfschmerzen?',
  'Колко пъти Ви боля глава миналия месец?',
);

/** The patient's answers. */
export function answeredQuestionnaire({ patient, share, date, say }: Scene): Partial<ThreadMessage> {
  const formName = say(FORM);
  const name = `${share.firstName} ${share.lastName}`;
  const medicalFormData: CompletedMedicalForm = {
    formName,
    formAnswers: [
      { q: say(SLEEP), a: '6' },
      { q: say(HOW_OFTEN), a: say(text('Every week', 'Jede Woche', 'Всяка седмица')) },
    ],
    patientData: { patientProps: [{ name: 'name', label: say(text('Name', 'Name', 'Име')), value: name }] },
    completedDate: date.slice(0, 19),
    completedFormId: newId(),
    completedByPatient: true,
    completedByUserId: patient.id,
    formRequestingDoctorId: share.associatedDoctor?.doctorId,
  };
  return {
    systemMessageType: 'medicalFormCompletedMessage',
    isSystemMessageCard: true,
    customMessageData: {
      messageTemplateId: 'medical-form-completed-card',
      formName,
      medicalFormId: FORM_ID,
      medicalFormData,
    },
  };
}

const symptom = (name: Text) => ({ name: { ...name }, details: [] });

/** What patients send once they have asked the symptom checker. */
export const summary: BotSummary = {
  dsyn: [{ icd10: 'J30.1' }],
  present: [
    symptom(text('Runny nose', 'Laufende Nase', 'Хрема')),
    symptom(text('Itching eyes', 'Juckende Augen', 'Сърбеж в очите')),
    symptom(text('Sneezing', 'Niesen', 'Кихане')),
    symptom(text('Cough at night', 'Nächtlicher Husten', 'Нощна кашлица')),
    symptom(text('Tiredness', 'Müdigkeit', 'Умора')),
  ],
  absent: [{ name: { ...text('Fever', 'Fieber', 'Температура') } }],
  labResults: [],
  labResultsInNorm: [],
  yearOfBirth: 1968,
  genderId: 2,
  specialties: ['1'],
};
