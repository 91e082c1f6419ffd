import type { BotSummary } from '../../../src/assistant';
import { type Text, text } from '../../demo/texts';
import type { Card, Scene } from './card';

const FORM = text('Sleep and headaches', 'Schlaf und Kopfschmerzen', 'Сън и главоболие');

const request = ({ share, say }: Scene, messageTemplateId: string) => ({
  customMessageData: {
    messageTemplateId,
    medicalFormId: 'headache',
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
