/*
 * Keeps the catalogue of medicines, with names, strengths and advice in several languages, and the
 * two ways to use it: writing a medicine with a strength for the reader, and finding a medicine in
 * typed text. The catalogue is built once when the module loads, and a search hands out its own
 * entries rather than copies, so callers can compare medicines by identity but must not change
 * them. The order of the entries matters too, because a search stops at the first one that fits.
 */
import { inLanguage, type Text, text } from '../demo/texts';

/**
 * One entry of the catalogue. Other tables refer to it by id, while typed text is matched against
 * the name and never against the id.
 */
export interface Medicine {
  /** id, which is also part of the leaflet's address */
  id: string;
  /**
   * The first word in each language is what a search looks for, so it has to tell this medicine
   * from the others: "Calcium" in "Calcium with vitamin D".
   */
  name: Text;
  /**
   * Each is a number with a decimal point, one space and a unit, such as '2.5 mg', because
   * withStrength takes it apart again. The list may be empty, as for calcium and salbutamol, so
   * don't count on a first strength.
   */
  strengths: string[];
  /** purpose of the medicine */
  use: Text;
  /**
   * A hint for the patient, which may name other medicines in words; the interactions are kept in
   * a table of their own and aren't derived from it.
   */
  advice: Text;
}

/**
 * Takes the fields by position, which keeps the long list below compact. Use and advice are both
 * of type Text, so the compiler doesn't notice when they are swapped.
 */
const medicine = (id: string, name: Text, strengths: string[], use: Text, advice: Text): Medicine => ({
  id,
  name,
  strengths,
  use,
  advice,
});

/**
 * Shared by amlodipine, candesartan, lisinopril and ramipril: a new wording here changes all four.
 */
const pressure = text('Lowers the blood pressure.', 'Senkt den Blutdruck.', 'Понижава кръвното налягане.');
const fats = text(
  'Lowers the cholesterol in the blood.',
  'Senkt das Cholesterin im Blut.',
  'Понижава холестерола в кръвта.',
);
/**
 * The advice of both statins, atorvastatin and simvastatin, which also share the purpose above.
 */
const muscles = text(
  'Tell your doctor when your muscles hurt without a reason.',
  'Sagen Sie Ihrem Arzt, wenn Ihre Muskeln ohne Grund schmerzen.',
  'Кажете на лекаря си, ако мускулите Ви болят без причина.',
);
/**
 * The purpose of amoxicillin and clarithromycin. Their advice differs, so only this half is
 * shared.
 */
const bacteria = text('Acts against bacteria.', 'Wirkt gegen Bakterien.', 'Действа срещу бактерии.');
const toTheEnd = text(
  'Take it for as long as your doctor has said, also when you feel better.',
  'Nehmen Sie es so lange, wie Ihr Arzt gesagt hat, auch wenn es Ihnen besser geht.',
  'Вземайте го толкова дълго, колкото е казал лекарят, дори да се чувствате по-добре.',
);
/**
 * The advice of lisinopril and ramipril. Candesartan lowers the blood pressure too, but has a
 * shorter advice of its own without the cough.
 */
const cough = text(
  'Not during pregnancy. A dry cough can come from it: ask your doctor, there are others. Call 112 when your tongue or face swells.',
  'Nicht in der Schwangerschaft. Trockener Husten kann davon kommen: Fragen Sie Ihren Arzt, es gibt andere. Rufen Sie 112, wenn Zunge oder Gesicht anschwellen.',
  'Не се приема при бременност. Може да предизвика суха кашлица: попитайте лекаря си, има и други лекарства. Обадете се на 112, ако езикът или лицето Ви отекат.',
);

/** Medicines with a leaflet in this service. */
export const medicines: Medicine[] = [
  medicine(
    'acetylsalicylic-acid',
    text('Acetylsalicylic acid', 'Acetylsalicylsäure', 'Ацетилсалицилова киселина'),
    ['100 mg'],
    text('Keeps the blood from clotting.', 'Hemmt die Blutgerinnung.', 'Пречи на съсирването на кръвта.'),
    text(
      'Not for children and young people with a fever.',
      'Nicht für Kinder und Jugendliche mit Fieber.',
      'Не е за деца и младежи с температура.',
    ),
  ),
  medicine(
    'aciclovir',
    text('Aciclovir', 'Aciclovir', 'Ацикловир'),
    ['800 mg'],
    text('Acts against shingles.', 'Wirkt gegen Gürtelrose.', 'Действа срещу херпес зостер.'),
    text(
      'Drink a lot while you take it.',
      'Trinken Sie viel, solange Sie es nehmen.',
      'Пийте много течности, докато го вземате.',
    ),
  ),
  medicine(
    'amlodipine',
    text('Amlodipine', 'Amlodipin', 'Амлодипин'),
    ['5 mg', '10 mg'],
    pressure,
    text(
      'Ankles may swell. Tell your doctor when that bothers you.',
      'Die Knöchel können anschwellen. Sagen Sie es Ihrem Arzt, wenn es Sie stört.',
      'Глезените може да се подуят. Кажете на лекаря си, ако това Ви пречи.',
    ),
  ),
  medicine(
    'amoxicillin',
    text('Amoxicillin', 'Amoxicillin', 'Амоксицилин'),
    ['500 mg'],
    bacteria,
    text(
      'Not for people who are allergic to penicillin.',
      'Nicht für Menschen mit einer Allergie gegen Penicillin.',
      'Не е за хора с алергия към пеницилин.',
    ),
  ),
  medicine('atorvastatin', text('Atorvastatin', 'Atorvastatin', 'Аторвастатин'), ['20 mg'], fats, muscles),
  medicine(
    'benzoyl-peroxide',
    text('Benzoyl peroxide gel', 'Benzoylperoxid-Gel', 'Бензоил пероксид гел'),
    ['5 %'],
    text('Acts against acne, on the skin.', 'Wirkt auf der Haut gegen Akne.', 'Действа срещу акне, върху кожата.'),
    text('It bleaches hair and clothes.', 'Es bleicht Haare und Kleidung.', 'Избелва косата и дрехите.'),
  ),
  medicine(
    'calcium',
    text('Calcium with vitamin D', 'Calcium mit Vitamin D', 'Калций с витамин D'),
    [],
    text('Keeps the bones strong.', 'Hält die Knochen stark.', 'Поддържа костите здрави.'),
    text(
      'Take it at least four hours apart from thyroid tablets.',
      'Nehmen Sie es mit mindestens vier Stunden Abstand zu Schilddrüsentabletten.',
      'Вземайте го поне четири часа преди или след таблетките за щитовидна жлеза.',
    ),
  ),
  medicine(
    'candesartan',
    text('Candesartan', 'Candesartan', 'Кандесартан'),
    ['8 mg', '16 mg'],
    pressure,
    text('Not during pregnancy.', 'Nicht in der Schwangerschaft.', 'Не се приема при бременност.'),
  ),
  medicine(
    'cetirizine',
    text('Cetirizine', 'Cetirizin', 'Цетиризин'),
    ['10 mg'],
    text('Helps against hay fever.', 'Hilft gegen Heuschnupfen.', 'Помага при сенна хрема.'),
    text('It can make you sleepy.', 'Es kann müde machen.', 'Може да предизвика сънливост.'),
  ),
  medicine('clarithromycin', text('Clarithromycin', 'Clarithromycin', 'Кларитромицин'), ['500 mg'], bacteria, toTheEnd),
  medicine(
    'ibuprofen',
    text('Ibuprofen', 'Ibuprofen', 'Ибупрофен'),
    ['200 mg', '400 mg'],
    text(
      'Helps against pain and inflammation.',
      'Hilft gegen Schmerzen und Entzündungen.',
      'Помага при болка и възпаление.',
    ),
    text(
      'Take it with food, and no longer than a few days without asking a doctor.',
      'Nehmen Sie es zum Essen, und ohne ärztlichen Rat nur wenige Tage.',
      'Вземайте го с храна и без лекарски съвет само за няколко дни.',
    ),
  ),
  medicine(
    'iron',
    text('Iron tablets', 'Eisentabletten', 'Желязо на таблетки'),
    ['50 mg', '100 mg'],
    text('Fill up the body’s iron.', 'Füllen den Eisenspeicher des Körpers auf.', 'Възстановяват запасите от желязо.'),
    text(
      'Best with orange juice, not with milk, tea or coffee.',
      'Am besten mit Orangensaft, nicht mit Milch, Tee oder Kaffee.',
      'Най-добре с портокалов сок, не с мляко, чай или кафе.',
    ),
  ),
  medicine(
    'levothyroxine',
    text('Levothyroxine', 'Levothyroxin', 'Левотироксин'),
    ['25 mcg', '50 mcg', '75 mcg'],
    text('Replaces the thyroid hormone.', 'Ersetzt das Schilddrüsenhormon.', 'Замества хормона на щитовидната жлеза.'),
    text(
      'Take it in the morning with water, half an hour before breakfast.',
      'Nehmen Sie es morgens mit Wasser, eine halbe Stunde vor dem Frühstück.',
      'Вземайте го сутрин с вода, половин час преди закуска.',
    ),
  ),
  medicine('lisinopril', text('Lisinopril', 'Lisinopril', 'Лизиноприл'), ['10 mg'], pressure, cough),
  medicine(
    'metformin',
    text('Metformin', 'Metformin', 'Метформин'),
    ['500 mg', '1000 mg'],
    text('Lowers the blood sugar.', 'Senkt den Blutzucker.', 'Понижава кръвната захар.'),
    text(
      'Take it with a meal. Ask your doctor before an operation or a scan with contrast medium.',
      'Nehmen Sie es zu einer Mahlzeit. Fragen Sie vor einer Operation oder Untersuchung mit Kontrastmittel Ihren Arzt.',
      'Вземайте го по време на хранене. Попитайте лекаря си преди операция или изследване с контраст.',
    ),
  ),
  medicine(
    'omeprazole',
    text('Omeprazole', 'Omeprazol', 'Омепразол'),
    ['20 mg'],
    text('Keeps the stomach from making too much acid.', 'Hemmt die Magensäure.', 'Намалява стомашната киселина.'),
    text('Take it before a meal.', 'Nehmen Sie es vor einer Mahlzeit.', 'Вземайте го преди хранене.'),
  ),
  medicine(
    'paracetamol',
    text('Paracetamol', 'Paracetamol', 'Парацетамол'),
    ['500 mg'],
    text('Helps against pain and fever.', 'Hilft gegen Schmerzen und Fieber.', 'Помага при болка и температура.'),
    text(
      'Never take more than the package says: too much harms the liver. Many cold remedies have it in them too.',
      'Nehmen Sie nie mehr, als auf der Packung steht: Zu viel schadet der Leber. Auch viele Erkältungsmittel enthalten es.',
      'Никога не вземайте повече, отколкото пише на опаковката: прекалено много уврежда черния дроб. Съдържа се и в много лекарства за настинка.',
    ),
  ),
  medicine('ramipril', text('Ramipril', 'Ramipril', 'Рамиприл'), ['2.5 mg', '5 mg'], pressure, cough),
  medicine(
    'salbutamol',
    text('Salbutamol', 'Salbutamol', 'Салбутамол'),
    [],
    text('Opens the airways.', 'Erweitert die Atemwege.', 'Разширява дихателните пътища.'),
    text(
      'See your doctor when you need it more often than before.',
      'Gehen Sie zum Arzt, wenn Sie es öfter brauchen als bisher.',
      'Потърсете лекар, ако Ви е нужен по-често отпреди.',
    ),
  ),
  medicine('simvastatin', text('Simvastatin', 'Simvastatin', 'Симвастатин'), ['20 mg'], fats, muscles),
  medicine(
    'warfarin',
    text('Warfarin', 'Warfarin', 'Варфарин'),
    ['5 mg'],
    text('Keeps the blood from clotting.', 'Hemmt die Blutgerinnung.', 'Пречи на съсирването на кръвта.'),
    text(
      'Ask before you take any other medicine with it.',
      'Fragen Sie, bevor Sie ein anderes Mittel dazu nehmen.',
      'Попитайте, преди да вземете друго лекарство с него.',
    ),
  ),
];

/** Treatments that aren't medicines. */
export const otherTreatments: Text[] = [
  text('Back exercises', 'Rückenübungen', 'Упражнения за гърба'),
  text('Cold packs', 'Kühlpackungen', 'Студени компреси'),
  text('Knee support', 'Kniebandage', 'Наколенка'),
  text('Physiotherapy', 'Physiotherapie', 'Физиотерапия'),
];

/**
 * Holds only the units that are written differently from the catalogue. What is missing here stays
 * as it is: German keeps "mg" and "%", and a language without an entry, such as English, keeps
 * every unit.
 */
const units: Record<string, Record<string, string>> = {
  de: { mcg: 'Mikrogramm' },
  bg: { mg: 'мг', mcg: 'мкг' },
};

/** Returns the name with the strength, such as "Ramipril 5 mg". */
export function withStrength({ name }: Medicine, strength: string, language: string): string {
  // parseFloat reads the number and stops at the space. The format then follows the language: '2.5
  // mg' becomes "2,5" in German, and '1000 mg' becomes "1.000".
  const amount = new Intl.NumberFormat(language).format(Number.parseFloat(strength));
  // The part after the space. The `!` rests on the form of the strengths in the catalogue; a
  // strength without a space would have no unit here.
  const unit = strength.split(' ')[1]!;
  // For '25 mcg' of levothyroxine this gives "Levothyroxin 25 Mikrogramm" in German and
  // "Levothyroxine 25 mcg" in English.
  return `${inLanguage(name, language)} ${amount} ${units[language]?.[unit] ?? unit}`;
}

/**
 * Cuts a text into lower-case words at spaces, commas, brackets, slashes and hyphens, so
 * "Benzoylperoxid-Gel" gives "benzoylperoxid" and "gel". Both sides of a search go through it, so
 * they are cut by the same rule. Even an empty text gives one word, the empty one, which is why a
 * first word exists for each name.
 */
const words = (name: string) => name.toLowerCase().split(/[\s,()/-]+/);

/** Finds the medicine in a text that somebody has typed, such as "ibuprofen 400" or "Calcium tablets". */
export function medicineNamed(typed: string): Medicine | undefined {
  // All typed words count, wherever they stand: "400 mg Ibuprofen" is found as well as "ibuprofen
  // 400".
  const wanted = words(typed);
  // Compares whole words with the first word of the name in every language, whatever language the
  // reader uses: "Желязо" finds iron. "Ibuprofen400" finds nothing, as it is one word. When
  // several medicines are typed, the order of the catalogue decides: "ramipril and ibuprofen"
  // gives ibuprofen. Without a match the result is undefined.
  return medicines.find(({ name }) => Object.values(name).some((entry) => wanted.includes(words(entry)[0]!)));
}
