/*
 * Holds the lists of choices that the demo service offers for titles, specialties, gender and
 * other codes, with names in English, German and Bulgarian. The table of specialty codes is the
 * base: its keys give the type, the names must cover each of them, and both the lookup by code and
 * the list of tags are derived from it. All lists are built through one helper, so their entries
 * have the same shape.
 */
import { multilingual, type Text, text } from './texts';

/**
 * The id is the text form of the value, while `tagValue` keeps its type: specialty 3 gets the id
 * '3' and the value 3.
 */
const tag = (tagValue: string | number, name: Text, order: number, customData = {}) => ({
  id: String(tagValue),
  tagValue,
  name: multilingual(name),
  order,
  providerVisible: true,
  customData,
});

/**
 * A code serves as the id, the value and the order of its tag, and records refer to specialties by
 * it. Codes must stay unique, because `specialtyOf` returns the first match, and renumbering would
 * make existing records point to another specialty.
 */
export const SPECIALTIES = {
  coordinator: 1,
  general: 2,
  cardiology: 3,
  dermatology: 4,
  orthopaedics: 5,
  paediatrics: 6,
  endocrinology: 7,
  neurology: 8,
  ophthalmology: 9,
  gynaecology: 10,
  otolaryngology: 11,
  psychiatry: 12,
  gastroenterology: 13,
  urology: 14,
  pulmonology: 15,
  dentistry: 16,
} as const;

export type Specialty = keyof typeof SPECIALTIES;

/**
 * `specialtyOf` compares codes as texts, so 3 and '3' both give 'cardiology', and an unknown code
 * or null gives undefined.
 */
const specialtyKeys = Object.keys(SPECIALTIES) as Specialty[];

/** Returns the specialty for a code. Records contain codes as numbers or as texts. */
export const specialtyOf = (code: unknown): Specialty | undefined =>
  specialtyKeys.find((key) => `${SPECIALTIES[key]}` === `${code}`);

/**
 * The `Record` type makes a missing name a type error, so a new specialty needs an entry both here
 * and in `SPECIALTIES`.
 */
export const specialtyNames: Record<Specialty, Text> = {
  coordinator: text('Medical coordinator', 'Medizinische Koordination', 'Медицински координатор'),
  general: text('General practice', 'Allgemeinmedizin', 'Обща медицина'),
  cardiology: text('Cardiology', 'Kardiologie', 'Кардиология'),
  dermatology: text('Dermatology', 'Dermatologie', 'Дерматология'),
  orthopaedics: text('Orthopaedics', 'Orthopädie', 'Ортопедия'),
  paediatrics: text('Paediatrics', 'Kinderheilkunde', 'Педиатрия'),
  endocrinology: text('Endocrinology', 'Endokrinologie', 'Ендокринология'),
  neurology: text('Neurology', 'Neurologie', 'Неврология'),
  ophthalmology: text('Ophthalmology', 'Augenheilkunde', 'Офталмология'),
  gynaecology: text('Gynaecology', 'Frauenheilkunde', 'Гинекология'),
  otolaryngology: text('Ear, nose and throat', 'Hals, Nase, Ohren', 'Уши, нос и гърло'),
  psychiatry: text('Psychiatry', 'Psychiatrie', 'Психиатрия'),
  gastroenterology: text('Gastroenterology', 'Gastroenterologie', 'Гастроентерология'),
  urology: text('Urology', 'Urologie', 'Урология'),
  pulmonology: text('Pulmonology', 'Lungenheilkunde', 'Белодробни болести'),
  dentistry: text('Dentistry', 'Zahnmedizin', 'Дентална медицина'),
};

const specialties = Object.entries(SPECIALTIES) as [Specialty, number][];

/** Specialties that most patients look for, in the order in which they are offered. */
const FEATURED: Specialty[] = [
  'general',
  'paediatrics',
  'cardiology',
  'dermatology',
  'gynaecology',
  'orthopaedics',
  'neurology',
  'psychiatry',
];

/**
 * Cardiology is at index 2 of `FEATURED`, so it gets `featureOrder` 3. For urology the condition
 * is false, and spreading false adds nothing, so only the key remains.
 */
const settingsOf = (key: Specialty) => ({
  key,
  ...(FEATURED.includes(key) && { isFeatured: true, featureOrder: FEATURED.indexOf(key) + 1 }),
});

/**
 * The position of an entry decides its order in the form: 'dr' gets 1, 'assocprof' 2 and 'prof' 3.
 * The key itself becomes the tag's id and value.
 */
export const titleNames: Record<string, Text> = {
  dr: text('Dr.', 'Dr.', 'Д-р'),
  assocprof: text('Assoc. Prof.', 'Priv.-Doz.', 'Доц.'),
  prof: text('Prof.', 'Prof.', 'Проф.'),
};

/** Choices for the application's forms and searches, which the service sends with the user's settings. */
export const systemPropertyTags = {
  specialistTitle: Object.entries(titleNames).map(([key, name], index) => tag(key, name, index + 1)),
  specialistSpecialty: specialties.map(([key, value]) => tag(value, specialtyNames[key], value, settingsOf(key))),
  specialistSubSpecialty: [
    tag('sports', text('Sports medicine', 'Sportmedizin', 'Спортна медицина'), 1),
    tag('diabetes', text('Diabetes', 'Diabetologie', 'Диабетология'), 2),
  ],
  patientGender: [
    tag(1, text('Male', 'Männlich', 'Мъж'), 1),
    tag(2, text('Female', 'Weiblich', 'Жена'), 2),
    tag(3, text('Prefer not to say', 'Möchte ich nicht angeben', 'Предпочитам да не посоча'), 3),
  ],
};

/**
 * A name that is left out in German or Bulgarian falls back to the English one. Every state gets
 * order 0, so only the position in the list tells them apart in sequence.
 */
const state = (code: string, name: string, german = name, bulgarian = name) =>
  tag(code, text(name, german, bulgarian), 0);

/** Further lists of codes, by the name with which a clinic's settings can ask for them. */
export const editionPropertyTags: Record<string, object[]> = {
  UsStateSystemTag: [
    state('WA', 'Washington', 'Washington', 'Вашингтон'),
    state('CA', 'California', 'Kalifornien', 'Калифорния'),
    state('FL', 'Florida', 'Florida', 'Флорида'),
    state('IL', 'Illinois', 'Illinois', 'Илинойс'),
    state('NY', 'New York', 'New York', 'Ню Йорк'),
    state('TX', 'Texas', 'Texas', 'Тексас'),
  ],
  SexAtBirthSystemTag: [
    tag('male', text('Male', 'Männlich', 'Мъжки'), 1),
    tag('female', text('Female', 'Weiblich', 'Женски'), 2),
    tag('intersex', text('Intersex', 'Intergeschlechtlich', 'Интерсекс'), 3),
  ],
};
