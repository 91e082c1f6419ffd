import { getNames } from '../names';
import { texts } from '../texts';
import { getLanguageText } from './language-texts';
import { nomenclature } from './nomenclature';

type Codes = Parameters<typeof nomenclature.getText>[1];

interface DoctorNames {
  title?: Codes;
  /** text in several languages, such as "en: Anna Lind, bg: Анна Линд" */
  name?: string;
  specialty?: Codes;
  /** specialty in the doctor's own words, in several languages */
  customSpecialty?: string;
}

/** Texts for a doctor's name and specialty, as all screens show them. */
export const doctorHelper = {
  getDoctorDetails({ title, name, specialty, customSpecialty }: DoctorNames) {
    const fullName = getLanguageText(name) ?? '';
    const { firstName, lastName, initials } = getNames(fullName);
    const withTitle = (text: string) => `${nomenclature.getText('doctorTitle', title)} ${text}`.trim();
    return {
      name: fullName ? withTitle(fullName) : texts.unnamedDoctor,
      shortName: withTitle(lastName.trim() || firstName.trim() || fullName) || texts.unnamedDoctor,
      initials,
      specialty: doctorHelper.getSpecialtyText(specialty, customSpecialty),
    };
  },

  getSpecialtyText: (codes: Codes, customText?: string): string => withCustomText('specialty', codes, customText),

  getSubSpecialtyText: (codes: Codes, customText?: string): string =>
    withCustomText('subSpecialty', codes, customText) || texts.subSpecialtyNotSet,
};

function withCustomText(list: 'specialty' | 'subSpecialty', codes: Codes, customText?: string): string {
  const known = nomenclature.getText(list, codes);
  const custom = getLanguageText(customText) ?? '';
  return known.includes(custom) ? known : [known, custom].filter(Boolean).join(', ');
}
