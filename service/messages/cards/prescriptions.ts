import { randomInt } from 'node:crypto';
import { text } from '../../demo/texts';
import type { Card, Scene } from './card';

const GENDERS = ['', 'male', 'female'];

interface Profile {
  firstName?: string;
  lastName?: string;
  birthYear?: number;
  sex?: number;
}

export function newPrescription({ patient, share, date, say }: Scene) {
  const [profile = {}] = (patient.family.get(share.childId ?? '') ?? patient).records('profile') as Profile[];
  const { doctorName, doctorInstitution } = share.associatedDoctor ?? {};
  const { firstName = '', lastName = '', birthYear, sex = 0 } = profile;
  return {
    prescriptionNo: String(randomInt(1_000_000, 10_000_000)),
    date,
    patientName: `${firstName} ${lastName}`.trim(),
    patientAge: birthYear ? new Date(date).getFullYear() - birthYear : '',
    patientGender: GENDERS[sex] ?? '',
    isPregnant: false,
    isBreastfeeding: false,
    doctorName,
    doctorHospitalName: doctorInstitution,
    medicines: [
      {
        name: 'Ramicard 5 mg',
        ingredients: 'ramipril',
        dosage: say(
          text(
            'one tablet in the morning, with water',
            'morgens eine Tablette mit Wasser',
            'сутрин по една таблетка с вода',
          ),
        ),
      },
      {
        name: 'Cetrilin 10 mg',
        ingredients: 'cetirizine,lactose',
        dosage: say(text('one tablet before sleep', 'eine Tablette vor dem Schlafen', 'по една таблетка преди сън')),
      },
    ],
  };
}

export const prescription: Card = {
  words: text('prescription', 'rezept', 'рецепт'),
  write: (scene) => ({
    conclusionType: 'patientPrescription',
    conclusion: JSON.stringify({ prescription: newPrescription(scene) }),
  }),
};

/** An earlier prescription, sent once more. */
export const prescriptionCopy: Card = {
  write: (scene) => ({
    customMessageData: { messageTemplateId: 'prescription-msg-card', prescription: newPrescription(scene) },
  }),
};
