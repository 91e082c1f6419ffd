import { randomInt } from 'node:crypto';
import { type Text, text } from '../../demo/texts';
import { medicinesFor } from '../findings';
import { type Card, notPrepared, type Scene } from './card';

const GENDERS = ['', 'male', 'female'];

export interface PrescribedMedicine {
  name: string;
  ingredients: Text;
  dosage: Text;
}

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
  words: text('prescription', 'Rezept', 'рецепта'),
  write(scene) {
    const medicines = medicinesFor(scene);
    if (!medicines.length) return { message: scene.say(notPrepared) };
    return {
      conclusionType: 'patientPrescription',
      conclusion: JSON.stringify({ prescription: newPrescription(scene, medicines) }),
    };
  },
};

/** Another medicine, without a conclusion. */
export const changedPrescription: Card = {
  write: (scene) => ({
    customMessageData: {
      messageTemplateId: 'prescription-msg-card',
      prescription: newPrescription(scene, medicinesFor(scene)),
    },
  }),
};
