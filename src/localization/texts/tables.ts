import common from './common/en';
import { english, subjects, type TextTable } from './english';
import signin from './signin/en';

// Only the build and tests come here: a page gets its table ready-made and imports none of the languages' files.

type Table = Partial<TextTable>;

const files = import.meta.glob<Table>(['./*/*.ts', '!./*/en.ts'], { eager: true, import: 'default' });

/** What a language says itself, without the English texts that fill its gaps. */
export function ownTable(language: string): Table {
  if (language === 'en') return english;
  const own = Object.keys(subjects).flatMap((subject) => files[`./${subject}/${language}.ts`] ?? []);
  if (!own.length) throw new Error(`There are no texts in "${language}".`);
  return Object.assign({}, ...own);
}

/** The texts of the application. A nested table or list of the language replaces the English one whole. */
export const homeTable = (language: string): TextTable => ({ ...english, ...ownTable(language) });

/** What notifications say, by language: the browser shows them without a page. */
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

/** What the sign-in screens say beside the words of their own and the common ones. */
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

// On this page the words stand for more than dates.
const SIGN_IN_WORDING: Record<string, Table> = { bg: { dateNotSet: 'Не е зададено' } };

/** The texts of the sign-in page, a fifth of all. Scripts of editions know the `client…` texts, which come first and
 *  are left out where the language lacks them; all others fall back to English. */
export function signInTable(language: string): Table {
  const own = ownTable(language);
  const all = { ...homeTable(language), ...SIGN_IN_WORDING[language] };
  const words = [...Object.keys({ ...signin, ...common }), ...OTHER_WORDS].filter((key) => !isClientKey(key));
  const keys = [
    ...Object.keys(signin).filter((key) => isClientKey(key) && key in own),
    '_language',
    'dateNotSet',
    ...words,
  ];
  // The whole list of time zones has another name here.
  return Object.fromEntries(keys.filter((key) => key !== 'timezones').map((key) => [key, all[key as keyof TextTable]]));
}

/** What the viewer page for pictures says. It stands alone. */
export function imageTable(language: string): Table {
  const all = homeTable(language);
  const isOfViewer = (key: string) => /^(viewer|imageClient|selectImage(Title|Button|Next|Previous)$)/.test(key);
  const words = ['_language', 'imageViewer', 'imageNotFound', 'loading', 'tryAgain', 'back', 'downloadDocument'];
  return Object.fromEntries(Object.entries(all).filter(([key]) => words.includes(key) || isOfViewer(key)));
}
