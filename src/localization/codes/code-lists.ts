/** Entry of a code list. */
export interface CodeItem {
  /** key of the entry's text in `texts` */
  key?: string;
  /** value that is stored in records */
  value: string | number;
  /** text from the server; it replaces the text of `key` */
  text?: string;
  /** true if the entry isn't shown to doctors */
  hidden?: boolean;
  /** further data from the server */
  customData?: object;
}

export interface DoctorTitle extends CodeItem {
  /** code of the title on the partner's booking platform */
  ordavio_val?: number;
}

export interface Country extends CodeItem {
  telephoneCode: string;
  lang?: string;
}

export interface Relationship extends CodeItem {
  /** code of the opposite relationship, such as "child" for "parent" */
  to: number;
  /** position in pickers */
  order: number;
  /** true for a person who depends on the user */
  dependent: boolean;
}

const doctorTitle: DoctorTitle[] = [
  { key: 'dr', value: 'dr', ordavio_val: 1 },
  { key: 'assProf', value: 'assocprof', ordavio_val: 2 },
  { key: 'proff', value: 'prof', ordavio_val: 3 },
];

const permissions: CodeItem[] = [
  { key: 'defaultRoleLabel', value: 'default' },
  { key: 'panelAdminRoleLabel', value: 'panelAdmin' },
  { key: 'vemoraAdminRoleLabel', value: 'vemoraAdmin' },
];

const LANGUAGES =
  'bg en ru fr it es de gr tr hun pol por srp alb cze slo ukr ben guj hin urd fa ar he fil cmn yue vi ko ja';

const communicationLanguage: CodeItem[] = LANGUAGES.split(' ').map((key) => ({
  key,
  // The value for Ukrainian must stay "url", because all applications of the service store it.
  value: key === 'ukr' ? 'url' : key,
}));

const locationCountry: Country[] = [
  { key: 'bulgaria', value: 'bg', telephoneCode: '+359', lang: 'bg' },
  { key: 'united_kingdom', value: 'gb', telephoneCode: '+44' },
  { key: 'usa', value: 'us', telephoneCode: '+1' },
];

const sex: CodeItem[] = [
  { key: 'male', value: 1 },
  { key: 'female', value: 2 },
  { key: 'preferNotToSay', value: 3 },
];

const relationship: Relationship[] = [
  { key: 'childLabel', value: 1, to: 11, order: 1, dependent: true },
  { key: 'parentLabel', value: 11, to: 1, order: 5, dependent: false },
  { key: 'someoneElseLabel', value: 2, to: 12, order: 4, dependent: true },
  { key: 'caregiverLabel', value: 12, to: 2, order: 8, dependent: false },
  { key: 'grandchildLabel', value: 3, to: 13, order: 2, dependent: true },
  { key: 'grandparentLabel', value: 13, to: 3, order: 6, dependent: false },
  { key: 'wardLabel', value: 4, to: 14, order: 3, dependent: true },
  { key: 'guardianLabel', value: 14, to: 4, order: 7, dependent: false },
  { key: 'siblingLabel', value: 5, to: 5, order: 9, dependent: false },
  { key: 'spouseLabel', value: 6, to: 6, order: 10, dependent: false },
  { key: 'partnerLabel', value: 7, to: 7, order: 11, dependent: false },
  { key: 'otherRelationLabel', value: 8, to: 8, order: 12, dependent: false },
];

const specialty: CodeItem[] = [{ key: 'medicalCoordinator', value: 1 }];

/** Built-in code lists. The server's own lists replace those of titles, specialties and sexes. */
export const codeLists = {
  doctorTitle,
  permissions,
  communicationLanguage,
  locationCountry,
  sex,
  relationship,
  specialty,
  /** comes from the server only */
  subSpecialty: undefined as CodeItem[] | undefined,
};

export type CodeLists = typeof codeLists;
