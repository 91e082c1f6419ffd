import type { SpecialtyCode } from '../../../doctors';
import { type CodeItem, nomenclature } from '../../../localization';
import { isBirthYear } from '../../../shell/helpers/birth-year';
import type { CaseAnswers } from '../../model/case-answers';

export interface AdditionalQuestion {
  key: 'askingFor' | 'askGender' | 'askBirthYear';
  property: keyof CaseAnswers;
  /** to choose from; otherwise a number is typed */
  answers?: () => (Omit<CodeItem, 'value'> & { value: unknown })[];
  /** The answer is kept in the profile of whoever asks for themselves. */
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

/** Editions add questions of single specialties. */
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
