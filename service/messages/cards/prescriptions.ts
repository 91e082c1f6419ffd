import { randomInt } from 'node:crypto';
import { type Text, text } from '../../demo/texts';
import { prescribedBy } from '../findings';
import type { Card, Scene } from './card';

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

const nothingToRenew = text(
  'In your record I find no medicine that I could renew. Which one do you need?',
  'In Ihrer Akte finde ich kein Medikament, das ich verlängern könnte. Welches brauchen Sie?',
  'В досието Ви не намирам лекарство, което да подновя. От кое имате нужда?',
);

export const prescription: Card = {
  words: text('prescription', 'rezept', 'рецепт'),
  write(scene) {
    const medicines = prescribedBy(scene);
    if (!medicines.length) return { message: scene.say(nothingToRenew) };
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
      prescription: newPrescription(scene, prescribedBy(scene)),
    },
  }),
};
