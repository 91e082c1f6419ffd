import common from './common/en';
import { english, subjects, type TextTable } from './english';
import signin from './signin/en';

// Only the build and the tests import this file, because it loads the texts of every language. Pages load tables that
// the build has made for one language.

type Table = Partial<TextTable>;

const files = import.meta.glob<Table>(['./*/*.ts', '!./*/en.ts'], { eager: true, import: 'default' });

/** Returns the texts that a language has itself, without the English ones that fill its gaps. */
export function ownTable(language: string): Table {
  if (language === 'en') return english;
  const own = Object.keys(subjects).flatMap((subject) => files[`./${subject}/${language}.ts`] ?? []);
  if (!own.length) throw new Error(`There are no texts in "${language}".`);
  return Object.assign({}, ...own);
}

/** Returns all texts, in English where the language has none. */
export const homeTable = (language: string): TextTable => ({ ...english, ...ownTable(language) });

/** Returns the texts of notifications in all languages, for the service worker, which shows notifications without a
 *  page. */
export function announcements(): Record<
  string,
  Pick<
    TextTable,
    'newMessageWebNotificationAlert' | 'newReminderWebNotificationAlert' | 'newTreatmentWebNotificationAlert'
  >
> {
  const languages = ['en', ...Object.keys(files).flatMap((path) => /common\/(\w+)\.ts$/.exec(path)?.[1] ?? [])];
  return Object.fromEntries(
    languages.map((language) => {
      const { newMessageWebNotificationAlert, newReminderWebNotificationAlert, newTreatmentWebNotificationAlert } =
        homeTable(language);
      return [
        language,
        { newMessageWebNotificationAlert, newReminderWebNotificationAlert, newTreatmentWebNotificationAlert },
      ];
    }),
  );
}

const isClientKey = (key: string) => key.startsWith('client');

/** Keys of further texts on the sign-in page, in addition to the tables `signin` and `common`. */
const OTHER_WORDS = [
  'firstName',
  'firstNamePlaceholder',
  'middleName',
  'middleNamePlaceholder',
  'noMiddleName',
  'middleNameError',
  'lastName',
  'lastNamePlaceholder',
  'emailAddress',
  'gender',
  'male',
  'female',
  'preferNotToSay',
  'yearOfBirth',
  'setPatientSource',
  'specifyEssentialsSourceLabel',
  'addressLine1',
  'addressLine2',
  'agreeButtonText',
  'confirm',
  'beforeJoin',
  'acceptTerms',
  'verifyEmailHeading',
  'emailCodeSent',
  'enterEmailCode',
  'verify',
  'verifyEmailInstruction',
  'acceptVideoCall',
  'dismissVideoCall',
] satisfies (keyof TextTable)[];

// The usual Bulgarian text has the gender of the word "date". On the sign-in page, the text is neuter, so that it also
// fits values that aren't dates.
const SIGN_IN_WORDING: Record<string, Table> = { bg: { dateNotSet: 'Не е зададено' } };

/** Returns the texts of the sign-in page. */
export function signInTable(language: string): Table {
  const own = ownTable(language);
  const all = { ...homeTable(language), ...SIGN_IN_WORDING[language] };
  const words = [...Object.keys({ ...signin, ...common }), ...OTHER_WORDS].filter((key) => !isClientKey(key));
  const keys = [
    // Texts whose key begins with "client" are left out if they aren't translated into this language. `homeTable` would
    // replace them with the English ones, and a German form would then show an English text.
    ...Object.keys(signin).filter((key) => isClientKey(key) && key in own),
    '_language',
    'dateNotSet',
    ...words,
  ];
  // Leaves out the key `timezones`. The sign-in page has its list of time zones under the key `clientTimezones`.
  return Object.fromEntries(keys.filter((key) => key !== 'timezones').map((key) => [key, all[key as keyof TextTable]]));
}

/** Returns the texts of the page that shows pictures. This page needs no other texts. */
export function imageTable(language: string): Table {
  const all = homeTable(language);
  const isOfViewer = (key: string) => /^(viewer|imageClient|selectImage(Title|Button|Next|Previous)$)/.test(key);
  const words = ['_language', 'imageViewer', 'imageNotFound', 'loading', 'tryAgain', 'back', 'downloadDocument'];
  return Object.fromEntries(Object.entries(all).filter(([key]) => words.includes(key) || isOfViewer(key)));
}
