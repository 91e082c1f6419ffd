/*
 * Writes requests for questionnaires, and the data that a patient sends back: a completed
 * questionnaire and a summary of symptoms. The request cards share `asks`, which turns the id of a
 * form into a `write` function, so they differ only in the form and the message template. The
 * completed questionnaire is fixed to the headache form, and the summary has fixed symptoms.
 * Nothing here changes the conversation; the functions only return data.
 */
import type { BotSummary, CompletedMedicalForm } from '../../../src/assistant';
import type { ThreadMessage } from '../../../src/messages';
import { specialtyOf } from '../../demo/property-tags';
import { type Text, text } from '../../demo/texts';
import { type FormId, forms } from '../../forms';
import { EVERY_WEEK, HOW_OFTEN, headache, SLEEP } from '../../forms/headache';
import { newId, type Patient } from '../../world';
import type { Card, Scene } from './card';

/**
 * Returns a function and not a message, because the form's name has to be said in the language of
 * a scene that isn't known yet when the cards are defined. Only the name travels with the request;
 * the questions are referred to by `medicalFormId`.
 */
const asks = (id: FormId, messageTemplateId = 'medical-form-request-card'): Card['write'] => {
  return ({ share, say }) => ({
    customMessageData: {
      messageTemplateId,
      medicalFormId: id,
      formName: say(forms[id].name),
      formRequestingDoctorId: share.associatedDoctor?.doctorId,
      formSent: false,
    },
  });
};

/**
 * Only the first specialty of the doctor counts. A doctor without one, or a conversation without a
 * doctor, matches none of the three and so gets the medical history.
 */
const asksForHeadaches = ({ share }: Scene) =>
  ['cardiology', 'general', 'neurology'].includes(specialtyOf(share.associatedDoctor?.doctorSpecialty?.[0]) ?? '');

export const questionnaire: Card = {
  words: text('questionnaire', 'Fragebogen', 'въпросник'),
  // The form depends on the doctor, so `asks` is called anew for each scene here, while the cards
  // below fix their form once.
  write: (scene) => asks(asksForHeadaches(scene) ? 'headache' : 'medical-history')(scene),
};

export const shortQuestionnaire: Card = {
  words: text('short questionnaire', 'kurzer Fragebogen', 'кратък въпросник'),
  write: asks('before-visit'),
};

export const longQuestionnaire: Card = {
  words: text('long questionnaire', 'langer Fragebogen', 'дълъг въпросник'),
  write: asks('medical-history'),
};

/** Questionnaire that has every kind of question. */
export const fullQuestionnaire: Card = {
  words: text('full questionnaire', 'ganzer Fragebogen', 'пълен въпросник'),
  write: asks('admission', 'medical-form-request-card-chat'),
};

/** Questionnaire with a page for each question. */
export const pagedQuestionnaire: Card = {
  words: text('paged questionnaire', 'Fragebogen mit Seiten', 'въпросник по страници'),
  write: asks('after-visit'),
};

/** Returns a message with the patient's answers. */
export function answeredQuestionnaire({ patient, share, date, say }: Scene): Partial<ThreadMessage> {
  const formName = say(headache.name);
  const name = `${share.firstName} ${share.lastName}`;
  // Cutting `completedDate` to 19 characters drops milliseconds and zone: 2030-01-02T10:00:00.000Z
  // becomes 2030-01-02T10:00:00. The answers are strings, also where they are numbers.
  const medicalFormData: CompletedMedicalForm = {
    formName,
    formAnswers: [
      { q: say(SLEEP), a: '6' },
      { q: say(HOW_OFTEN), a: say(EVERY_WEEK) },
    ],
    patientData: { patientProps: [{ name: 'name', label: say(text('Name', 'Name', 'Име')), value: name }] },
    completedDate: date.slice(0, 19),
    completedFormId: newId(),
    completedByPatient: true,
    completedByUserId: patient.id,
    formRequestingDoctorId: share.associatedDoctor?.doctorId,
  };
  // The id given here has to stay that of the form whose name and questions are used above.
  return {
    systemMessageType: 'medicalFormCompletedMessage',
    isSystemMessageCard: true,
    customMessageData: {
      messageTemplateId: 'medical-form-completed-card',
      formName,
      medicalFormId: 'headache',
      medicalFormData,
    },
  };
}

/**
 * Keeps the name in all its languages, unlike the cards, because the summary is made without a
 * scene and so without `say`.
 */
const symptom = (name: Text) => ({ name: { ...name }, details: [] });

/** Returns the summary that patients send after using the symptom checker. */
export const summaryOf = (patient: Patient): BotSummary => ({
  dsyn: [{ icd10: 'I10' }],
  present: [
    symptom(text('Headache', 'Kopfschmerzen', 'Главоболие')),
    symptom(text('Dizziness', 'Schwindel', 'Замаяност')),
    symptom(text('Palpitations', 'Herzklopfen', 'Сърцебиене')),
    symptom(text('Tiredness', 'Müdigkeit', 'Умора')),
  ],
  absent: [{ name: { ...text('Chest pain', 'Brustschmerzen', 'Болка в гърдите') } }],
  labResults: [],
  labResultsInNorm: [],
  yearOfBirth: Number(patient.records('profile')[0]!.birthYear),
  genderId: 2,
  specialties: ['Cardiology'],
});
