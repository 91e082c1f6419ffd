import type { SpecialtyCode } from '../../../doctors';
import { type CodeItem, nomenclature } from '../../../localization';
import { isBirthYear } from '../../../shell/helpers/birth-year';
import type { CaseAnswers } from '../../model/case-answers';

export interface AdditionalQuestion {
  key: 'askingFor' | 'askGender' | 'askBirthYear';
  property: keyof CaseAnswers;
  /** Answers to choose from. If they are missing, the patient types a number. */
  answers?: () => (Omit<CodeItem, 'value'> & { value: unknown })[];
  /** True if the answer is stored in the profile of patients who ask for themselves. */
  profileProp?: boolean;
  isValid?(answer: unknown): boolean;
}

const generic: AdditionalQuestion[] = [
  {
    key: 'askingFor',
    property: 'askForMyself',
    answers: () => [
      { key: 'forMyself', value: true },
      { key: 'forSomeoneElse', value: false },
    ],
  },
  { key: 'askGender', property: 'sex', answers: () => nomenclature.sex, profileProp: true },
  {
    key: 'askBirthYear',
    property: 'birthYear',
    profileProp: true,
    isValid: isBirthYear,
  },
];

/** Additional questions by the code of the specialty. A clinic's scripts can add questions. */
const bySpecialty: Record<string, AdditionalQuestion[]> = { 5: [] };

export const AdditionalQuestionsConfig = {
  generic,
  bySpecialty,
  getAll: (): AdditionalQuestion[] => [...generic, ...Object.values(bySpecialty).flat()],
  getBySpecialty: (specialty: SpecialtyCode = ''): AdditionalQuestion[] => [
    ...generic,
    ...(bySpecialty[specialty] ?? []),
  ],
};
