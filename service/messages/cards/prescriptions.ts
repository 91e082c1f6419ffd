import { randomInt } from 'node:crypto';
import { type Text, text } from '../../demo/texts';
import type { Card, Scene } from './card';

const GENDERS = ['', 'male', 'female'];

export interface PrescribedMedicine {
  name: string;
  ingredients: Text;
  dosage: Text;
}

export const CETIRIZINE = text('cetirizine, lactose', 'Cetirizin, Lactose', 'цетиризин, лактоза');

const IN_THE_MORNING = text(
  'one tablet in the morning, with water',
  'morgens eine Tablette mit Wasser',
  'сутрин по една таблетка с вода',
);

const forTheHeart: PrescribedMedicine[] = [
  { name: 'Ramicard 5 mg', ingredients: text('ramipril', 'Ramipril', 'рамиприл'), dosage: IN_THE_MORNING },
  {
    name: 'Cetrilin 10 mg',
    ingredients: CETIRIZINE,
    dosage: text('one tablet before sleep', 'eine Tablette vor dem Schlafen', 'по една таблетка преди сън'),
  },
];

/** For those whom ramipril makes cough. */
const insteadOfRamipril: PrescribedMedicine[] = [
  { name: 'Candesartan 8 mg', ingredients: text('candesartan', 'Candesartan', 'кандесартан'), dosage: IN_THE_MORNING },
];

interface Profile {
  firstName?: string;
  lastName?: string;
  birthYear?: number;
  sex?: number;
}

export function newPrescription({ patient, share, date, say }: Scene, medicines: PrescribedMedicine[]) {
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
    medicines: medicines.map(({ name, ingredients, dosage }) => ({
      name,
      ingredients: say(ingredients),
      dosage: say(dosage),
    })),
  };
}

export const prescription: Card = {
  words: text('prescription', 'rezept', 'рецепт'),
  write: (scene) => ({
    conclusionType: 'patientPrescription',
    conclusion: JSON.stringify({ prescription: newPrescription(scene, forTheHeart) }),
  }),
};

/** Another medicine, without a conclusion. */
export const changedPrescription: Card = {
  write: (scene) => ({
    customMessageData: {
      messageTemplateId: 'prescription-msg-card',
      prescription: newPrescription(scene, insteadOfRamipril),
    },
  }),
};
