/*
 * Checks how codes in records become words, how a text in several languages is split, and how
 * hooks and the user's settings replace built-in lists. The tests change the shared objects
 * `texts` and `nomenclature`, which the functions read when called, so both are filled anew before
 * each test. The doctor's texts depend on the lists and on the language split.
 */
import { beforeEach, describe, expect, test } from 'vitest';
import { texts } from '../texts';
import { homeTable } from '../texts/tables';
import { codeLists } from './code-lists';
import { doctorHelper } from './doctor-helper';
import { getLanguageText, getStrictLanguageText } from './language-texts';
import { adjustNomenclature, nomenclature } from './nomenclature';
import { NomenclatureLoader } from './nomenclature-loader';

beforeEach(() => {
  Object.assign(texts, homeTable('en'));
  // `codeLists` holds `subSpecialty` as undefined, so this also clears a list that came from a
  // user's settings. With the flag still true, `Initialize` would return at once.
  Object.assign(nomenclature, codeLists, { initializedFromServer: false });
});

// Codes are compared as strings and keep the order of the input. An unknown code such as 9 gives
// an empty text; the default is for missing input only.
test.each([
  ['1, 2', 'Male, Female'],
  [['2', 1], 'Female, Male'],
  [2, 'Female'],
  [9, ''],
  [[], 'unknown'],
  [undefined, 'unknown'],
])('the sexes %j read "%s"', (values, expected) => {
  expect(nomenclature.getText('sex', values, 'unknown')).toBe(expected);
});

test('a list that is not there has no words', () => {
  expect(nomenclature.getText('subSpecialty', 1)).toBe('');
});

describe('a text in several languages', () => {
  // With a line break in the text, only a line start opens a language, so ", de:" stays in the
  // English part. An empty part counts as missing: "bg:, en: Heart" falls back to English.
  test.each([
    ['en: Heart, bg: Сърце', 'bg', 'Сърце'],
    ['de: Herz, en: Heart', 'bg', 'Heart'],
    ['fr:  Cœur ', 'bg', 'Cœur'],
    ['bg:, en: Heart', 'bg', 'Heart'],
    ['en: Heart, lungs, bg: Сърце', 'en', 'Heart, lungs'],
    ['en: Heart, de: not here\r\nbg: Сърце', 'en', 'Heart, de: not here'],
    ['en: Heart,\nbg: Сърце', 'en', 'Heart'],
    [`en: Heart${'\n'.repeat(200_000)}1\nbg: Сърце`, 'bg', 'Сърце'],
    ['10:30 check-up', 'en', '10:30 check-up'],
    ['Heart', 'bg', 'Heart'],
    ['', 'bg', ''],
  ])('%.50j in %s', (text, language, expected) => {
    expect(getLanguageText(text, language)).toBe(expected);
  });

  test.each([
    ['en: Heart, bg: Сърце', 'bg', 'Сърце'],
    ['en: Heart', 'bg', undefined],
    ['Heart', 'en', false],
    ['', 'en', ''],
  ])('%j strictly in %s', (text, language, expected) => {
    expect(getStrictLanguageText(text, language)).toBe(expected);
  });
});

test('only countries in which the service works are offered, unless an edition says otherwise', () => {
  adjustNomenclature({});
  expect(nomenclature.getText('locationCountry', 'us')).toBe('');
  // The default hook put a filtered copy into `nomenclature`, so `codeLists` still has the USA to
  // restore.
  adjustNomenclature({
    customizeNomenclature: (lists) => {
      lists.locationCountry = codeLists.locationCountry;
    },
  });
  expect(nomenclature.getText('locationCountry', 'us')).toBe('USA');
});

describe('lists of the server', () => {
  const user = {
    customData: {
      systemPropertyTags: {
        specialistSpecialty: [
          { id: 'b', name: 'en: Surgery, bg: Хирургия', order: 2, providerVisible: true },
          { id: 'a', tagValue: 7, name: 'Cardiology', order: 1, customData: { key: 'cardio' } },
        ],
        patientGender: [{ id: 1, name: 'en: Woman', order: 1 }],
      },
    },
  };

  test('replace the built-in ones, in the order of the server', () => {
    new NomenclatureLoader(user).Initialize();
    // "a" comes first by `order` and takes its value 7 from `tagValue`; "b" has none and keeps its
    // id. Without `providerVisible`, an entry is hidden.
    expect(nomenclature.specialty.map(({ value, text, hidden }) => [value, text, hidden])).toEqual([
      [7, 'Cardiology', true],
      ['b', 'Surgery', false],
    ]);
    // A list absent from the settings becomes empty, so the built-in "dr" is gone.
    expect([nomenclature.getText('sex', 1), nomenclature.getText('doctorTitle', 'dr')]).toEqual(['Woman', '']);
  });

  test('are read once, and again only when asked', () => {
    const loader = new NomenclatureLoader({ ...user, customData: undefined });
    // Even without settings this sets the flag, so the second `Initialize` does nothing; `Refresh`
    // ignores the flag.
    loader.Initialize();
    expect(nomenclature.getText('sex', 1)).toBe('Male');
    Object.assign(loader, { user });
    loader.Initialize();
    expect(nomenclature.getText('sex', 1)).toBe('Male');
    loader.Refresh();
    expect(nomenclature.getText('sex', 1)).toBe('Woman');
  });
});

describe('a doctor', () => {
  test('has a title, a short name and initials', () => {
    const doctor = {
      title: 'prof',
      name: 'en: Ana Maria Lind, bg: Ана Мария Линд',
      customSpecialty: 'en: Sports medicine',
    };
    expect(doctorHelper.getDoctorDetails(doctor)).toEqual({
      name: 'Prof. Ana Maria Lind',
      shortName: 'Prof. Lind',
      initials: 'AL',
      specialty: 'Sports medicine',
    });
  });

  test('without a name is called so', () => {
    expect(doctorHelper.getDoctorDetails({})).toEqual({
      name: '(No name)',
      shortName: '(No name)',
      initials: '',
      specialty: '',
    });
  });

  test('has each specialty once', () => {
    nomenclature.specialty = [{ value: 1, text: 'Cardiology' }];
    // A custom text that the known text already contains isn't added again.
    expect(doctorHelper.getSpecialtyText([1], 'Cardiology')).toBe('Cardiology');
    expect(doctorHelper.getSpecialtyText([1], 'Surgery')).toBe('Cardiology, Surgery');
    expect(doctorHelper.getSubSpecialtyText([])).toBe('Not set');
  });
});
