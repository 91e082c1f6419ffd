/*
 * Holds the symptoms that the interview knows and finds them by id or by a patient's words. The
 * keys of `findings` are the ids, and the names serve two purposes: they are shown, and they are
 * what typed words are compared with. For that comparison `spellings` is derived from the table
 * once, when the module is loaded, so a new entry in `findings` can be recognised without further
 * changes.
 */
import type { DetailQuestion, DetailType } from '../../src/assistant';
import { type Text, text } from '../demo/texts';

/** Symptom that a patient notices, with the questions that the interview asks about it. */
export interface Finding {
  /**
   * `findingsIn` looks for this name in what patients type, in each of its languages. A short or
   * common word would therefore also be found inside other words and sentences.
   */
  name: Text;
  /** The interview also asks how strong the symptom is. */
  hasSeverity?: boolean;
  /**
   * A question takes several answers unless it is created with 'single', as for the place of
   * abdominal pain, where "All over" and "Above the navel" exclude each other.
   */
  details?: DetailQuestion[];
}

/**
 * The arguments of `text`, which are the same words in English, German and Bulgarian, in this
 * order. Questions and answers can thus be written as plain lists, and `detail` turns them into
 * texts.
 */
type Words = Parameters<typeof text>;

/** Creates a question about a symptom. `facts` are the possible answers by their id. Illnesses use the same ids to
 *  say which answers make them more likely. */
const detail = (
  type: DetailType,
  question: Words,
  facts: Record<string, Words>,
  answer: DetailQuestion['answer'] = 'multi',
): DetailQuestion => ({
  type,
  answer,
  name: { ...text(...question) },
  facts: Object.entries(facts).map(([id, words]) => ({ cuis: [id], name: { ...text(...words) } })),
});

/**
 * Creates a symptom whose strength is always asked about. Without further arguments `details` is
 * an empty list, as for back pain, whereas symptoms written as plain objects may have no `details`
 * at all.
 */
const pain = (name: Text, ...details: DetailQuestion[]): Finding => ({ name, hasSeverity: true, details });

/**
 * `satisfies` checks each entry but keeps the exact keys, from which `FindingId` is made. With a
 * type annotation instead, any string would count as an id. The ids of the answers differ even
 * where the words are the same: "All over" is `wholeBelly` for the belly and `wholeHead` for the
 * head, so that an illness can refer to one of them without meaning the other.
 */
export const findings = {
  abdominalPain: pain(
    text('Abdominal pain', 'Bauchschmerzen', 'Коремна болка'),
    detail(
      'location',
      ['Where does the belly hurt?', 'Wo tut der Bauch weh?', 'Къде е болката в корема?'],
      {
        upperBelly: ['Above the navel', 'Über dem Nabel', 'Над пъпа'],
        lowerBelly: ['Below the navel', 'Unter dem Nabel', 'Под пъпа'],
        wholeBelly: ['All over', 'Überall', 'Навсякъде'],
      },
      'single',
    ),
    detail('after', ['When does the pain begin?', 'Wann beginnen die Schmerzen?', 'Кога започва болката?'], {
      afterMeals: ['After meals', 'Nach dem Essen', 'След хранене'],
      hungry: ['With an empty stomach', 'Mit leerem Magen', 'На гладно'],
      afterTablets: ['After tablets', 'Nach Tabletten', 'След таблетки'],
    }),
  ),
  backPain: pain(text('Back pain', 'Rückenschmerzen', 'Болка в гърба')),
  breathlessness: { name: text('Shortness of breath', 'Atemnot', 'Задух'), hasSeverity: true },
  burningUrine: { name: text('Burning when urinating', 'Brennen beim Wasserlassen', 'Парене при уриниране') },
  chestPain: pain(
    text('Chest pain', 'Brustschmerzen', 'Болка в гърдите'),
    detail('preceded', ['What came before the pain?', 'Was ging den Schmerzen voraus?', 'Какво предшества болката?'], {
      strain: [
        'Climbing stairs or another effort',
        'Treppensteigen oder andere Anstrengung',
        'Качване по стълби или друго усилие',
      ],
      longCough: ['Days of coughing', 'Tagelanger Husten', 'Дни на кашлица'],
      heavyMeal: ['A heavy meal', 'Ein schweres Essen', 'Обилно хранене'],
    }),
    detail('spread', ['Does the pain spread?', 'Strahlt der Schmerz aus?', 'Разпространява ли се болката?'], {
      toArm: ['Into an arm', 'In einen Arm', 'Към ръката'],
      toJaw: ['Into the neck or jaw', 'In Hals oder Kiefer', 'Към шията или челюстта'],
      toBack: ['Into the back', 'In den Rücken', 'Към гърба'],
    }),
  ),
  chills: { name: text('Chills', 'Schüttelfrost', 'Втрисане') },
  cough: {
    name: text('Cough', 'Husten', 'Кашлица'),
    hasSeverity: true,
    details: [
      detail(
        'progress',
        ['How does the cough develop?', 'Wie entwickelt sich der Husten?', 'Как се развива кашлицата?'],
        {
          comesAndGoes: ['It comes and goes', 'Er kommt und geht', 'Идва и си отива'],
          isConstant: ['It is always the same', 'Er ist immer gleich', 'Все същата е'],
          getsWorse: ['It gets worse', 'Er wird schlimmer', 'Влошава се'],
        },
        'single',
      ),
    ],
  },
  diarrhoea: { name: text('Diarrhoea', 'Durchfall', 'Диария') },
  dizziness: { name: text('Dizziness', 'Schwindel', 'Замаяност'), hasSeverity: true },
  drySkin: { name: text('Dry skin', 'Trockene Haut', 'Суха кожа') },
  fatigue: { name: text('Fatigue', 'Müdigkeit', 'Умора'), hasSeverity: true },
  feelingCold: { name: text('Feeling cold', 'Frieren', 'Зиморничавост') },
  fever: { name: text('Fever', 'Fieber', 'Висока температура'), hasSeverity: true },
  frequentUrine: { name: text('Urinating often', 'Häufiges Wasserlassen', 'Често уриниране') },
  headache: pain(
    text('Headache', 'Kopfschmerzen', 'Главоболие'),
    detail('location', ['Where does the head hurt?', 'Wo tut der Kopf weh?', 'Къде е главоболието?'], {
      forehead: ['Forehead', 'Stirn', 'Чело'],
      oneSide: ['One side', 'Eine Seite', 'Едната страна'],
      temples: ['Both temples', 'Beide Schläfen', 'Двете слепоочия'],
      behindEyes: ['Behind the eyes', 'Hinter den Augen', 'Зад очите'],
      topOfHead: ['Top of the head', 'Scheitel', 'Теме'],
      backOfHead: ['Back of the head', 'Hinterkopf', 'Тил'],
      wholeHead: ['All over', 'Überall', 'Навсякъде'],
    }),
    detail('worse', ['What makes the pain worse?', 'Was verschlimmert die Schmerzen?', 'Какво засилва болката?'], {
      brightLight: ['Bright light', 'Helles Licht', 'Ярка светлина'],
      noise: ['Noise', 'Lärm', 'Шум'],
      moving: ['Moving', 'Bewegung', 'Движение'],
      bending: ['Bending down', 'Bücken', 'Навеждане'],
    }),
    detail('relieve', ['What relieves the pain?', 'Was lindert die Schmerzen?', 'Какво облекчава болката?'], {
      darkRoom: ['A dark, quiet room', 'Ein dunkler, ruhiger Raum', 'Тъмна и тиха стая'],
      painkiller: ['A painkiller', 'Ein Schmerzmittel', 'Обезболяващо'],
      freshAir: ['Fresh air', 'Frische Luft', 'Чист въздух'],
    }),
  ),
  heartburn: { name: text('Heartburn', 'Sodbrennen', 'Киселини') },
  itchyEyes: { name: text('Itchy eyes', 'Juckende Augen', 'Сърбеж в очите') },
  jointPain: pain(text('Joint pain', 'Gelenkschmerzen', 'Болки в ставите')),
  lightSensitivity: { name: text('Sensitivity to light', 'Lichtempfindlichkeit', 'Чувствителност към светлина') },
  lossOfAppetite: { name: text('Loss of appetite', 'Appetitlosigkeit', 'Липса на апетит') },
  musclePain: { name: text('Aching limbs', 'Gliederschmerzen', 'Болки в мускулите'), hasSeverity: true },
  nausea: { name: text('Nausea', 'Übelkeit', 'Гадене'), hasSeverity: true },
  paleSkin: { name: text('Pale skin', 'Blasse Haut', 'Бледа кожа') },
  palpitations: { name: text('Palpitations', 'Herzklopfen', 'Сърцебиене') },
  phlegm: { name: text('Coughing up phlegm', 'Auswurf beim Husten', 'Храчки при кашлица') },
  rash: { name: text('Rash', 'Hautausschlag', 'Обрив') },
  runnyNose: { name: text('Runny nose', 'Laufende Nase', 'Хрема') },
  sneezing: { name: text('Sneezing', 'Niesen', 'Кихане') },
  soreThroat: { name: text('Sore throat', 'Halsschmerzen', 'Възпалено гърло'), hasSeverity: true },
  stiffness: { name: text('Stiffness in the morning', 'Steifheit am Morgen', 'Скованост сутрин') },
  swallowing: { name: text('Pain when swallowing', 'Schmerzen beim Schlucken', 'Болка при преглъщане') },
  swelling: { name: text('Swelling', 'Schwellung', 'Подуване') },
  swollenGlands: { name: text('Swollen glands', 'Geschwollene Lymphknoten', 'Подути жлези') },
  thirst: { name: text('Great thirst', 'Starker Durst', 'Силна жажда') },
  vomiting: { name: text('Vomiting', 'Erbrechen', 'Повръщане') },
  weightGain: { name: text('Weight gain', 'Gewichtszunahme', 'Наддаване на тегло') },
  weightLoss: { name: text('Weight loss', 'Gewichtsverlust', 'Загуба на тегло') },
  wheezing: { name: text('Wheezing', 'Pfeifender Atem', 'Свирене в гърдите') },
} satisfies Record<string, Finding>;

/**
 * Follows the table by itself: when a symptom is renamed or removed there, the type check reports
 * the places that still use the old id as a `FindingId`.
 */
export type FindingId = keyof typeof findings;

/**
 * Takes any string and returns undefined for an unknown id. `Object.hasOwn` is needed because a
 * plain lookup of a word such as "constructor" would return what every object inherits, which is
 * no symptom.
 */
export const findingOf = (id: string): Finding | undefined =>
  Object.hasOwn(findings, id) ? findings[id as FindingId] : undefined;

/**
 * One pair of spelling and id for each language, so cough gives "cough", "husten" and "кашлица",
 * all with the id `cough`. The spellings are in lower case because `findingsIn` also converts the
 * typed words.
 */
const spellings = Object.entries(findings).flatMap(([id, { name }]) =>
  Object.values(name).map((spelling) => [spelling.toLowerCase(), id as FindingId] as const),
);

/** Returns the symptoms that somebody describes in their own words, in any language: "a dry cough" is a cough. */
export function findingsIn(words: string): FindingId[] {
  const typed = words.trim().toLowerCase();
  // A complete name takes precedence over names inside it. "Coughing up phlegm" is exactly the
  // name of `phlegm`; without this step, it would also be taken for `cough`, whose name it
  // contains.
  const exact = spellings.filter(([spelling]) => spelling === typed);
  // Otherwise each name that occurs somewhere in the words counts, so one sentence can yield
  // several symptoms. Words without a known name, such as "Band round my chest", yield an empty
  // list.
  const found = exact.length ? exact : spellings.filter(([spelling]) => typed.includes(spelling));
  // Someone who writes "Fever, Fieber" matches two spellings of one symptom, which the set reduces
  // to one id. The ids come in the order of the table, not of the words: "nausea and headache"
  // gives `headache` first.
  return [...new Set(found.map(([, id]) => id))];
}
