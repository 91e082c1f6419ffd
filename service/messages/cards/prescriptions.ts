/*
 * Turns a list of medicines into a prescription in the patient's language, with data from the
 * patient's profile and the doctor's connection. Both cards use `newPrescription`, but
 * `prescription` sends the result as a JSON string in a conclusion, and `changedPrescription` as
 * an object in the message data.
 */
import { randomInt } from 'node:crypto';
import { played } from '../../demo/directory';
import { type Text, text } from '../../demo/texts';
import { medicinesFor } from '../findings';
import { ageIn, type Card, notPrepared, personOf, type Scene } from './card';

const GENDERS = ['', 'male', 'female'];

export interface PrescribedMedicine {
  name: string;
  ingredients: Text;
  dosage: Text;
}

interface Profile {
  firstName?: string;
  lastName?: string;
  sex?: number;
}

export function newPrescription(scene: Scene, medicines: PrescribedMedicine[]) {
  const { share, date, say } = scene;
  const [profile = {}] = personOf(scene).records('profile') as Profile[];
  // The defaults cover a missing profile as well as single missing fields. A `sex` of 0 selects
  // the empty gender, 1 selects "male" and 2 "female"; `trim` later removes the space that a
  // missing first or last name leaves.
  const { firstName = '', lastName = '', sex = 0 } = profile;
  // The upper limit of `randomInt` is exclusive, so the number always has seven digits, from
  // 1000000 to 9999999.
  return {
    prescriptionNo: String(randomInt(1_000_000, 10_000_000)),
    date,
    patientName: `${firstName} ${lastName}`.trim(),
    patientAge: ageIn(scene) || '',
    patientGender: GENDERS[sex] ?? '',
    isPregnant: false,
    isBreastfeeding: false,
    doctorName: share.associatedDoctor?.doctorName,
    doctorHospitalName: played.parentHospitalName,
    medicines: medicines.map(({ name, ingredients, dosage }) => ({
      name,
      ingredients: say(ingredients),
      dosage: say(dosage),
    })),
  };
}

export const prescription: Card = {
  words: text('prescription', 'Rezept', 'рецепта'),
  write(scene) {
    const medicines = medicinesFor(scene);
    if (!medicines.length) return { message: scene.say(notPrepared) };
    // A message with a `conclusion` counts as the doctor's answer, so the conversation updates
    // `dateAnswered` when it stores this card.
    return {
      conclusionType: 'patientPrescription',
      conclusion: JSON.stringify({ prescription: newPrescription(scene, medicines) }),
    };
  },
};

/** Prescription that a doctor sends during a treatment, to renew medicines or to add one. */
export const changedPrescription: Card = {
  write: (scene) => ({
    customMessageData: {
      messageTemplateId: 'prescription-msg-card',
      prescription: newPrescription(scene, medicinesFor(scene)),
    },
  }),
};
