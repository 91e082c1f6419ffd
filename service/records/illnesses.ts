/*
 * Holds the catalogue of illnesses and finds entries by what a patient types. `illnessesNamed`
 * compares the typed text with the everyday and medical names in all their languages, and
 * `namesOf` then gives the names of an entry in one language. Typed text and stored names both go
 * through `asTyped`, so that they are compared in the same form.
 */
import { asTyped, inLanguage, type Text, text } from '../demo/texts';

interface Illness {
  name: Text;
  /** medical name */
  rxName?: Text;
  /** ICD-10-CM codes */
  codes: string[];
}

/**
 * Codes are separated by single spaces: "E11.9 E11.65" becomes two codes of one illness.
 */
const illness = (codes: string, name: Text, rxName?: Text): Illness => ({ name, rxName, codes: codes.split(' ') });

/** Illnesses that patients can find by name. */
export const illnesses: Illness[] = [
  illness('L70.0', text('Acne', 'Akne', 'Акне'), text('Acne vulgaris', 'Acne vulgaris', 'Акне вулгарис')),
  illness('J20.9', text('Acute bronchitis', 'Akute Bronchitis', 'Остър бронхит')),
  illness('D64.9', text('Anaemia', 'Blutarmut', 'Анемия')),
  illness('M19.90', text('Arthritis', 'Arthritis', 'Артрит')),
  illness('J45.909', text('Asthma', 'Asthma', 'Астма')),
  illness('M54.50', text('Back pain', 'Rückenschmerzen', 'Болки в гърба')),
  illness('J42', text('Chronic bronchitis', 'Chronische Bronchitis', 'Хроничен бронхит')),
  illness('F32.A', text('Depression', 'Depression', 'Депресия')),
  illness('J11.1', text('Flu', 'Grippe', 'Грип'), text('Influenza', 'Influenza', 'Инфлуенца')),
  illness('K29.70', text('Gastritis', 'Gastritis', 'Гастрит')),
  illness(
    'J30.1',
    text('Hay fever', 'Heuschnupfen', 'Сенна хрема'),
    text('Allergic rhinitis', 'Allergische Rhinitis', 'Алергичен ринит'),
  ),
  illness('I21.9', text('Heart attack', 'Herzinfarkt', 'Инфаркт')),
  illness(
    'I10',
    text('High blood pressure', 'Bluthochdruck', 'Високо кръвно налягане'),
    text('Hypertension', 'Hypertonie', 'Хипертония'),
  ),
  illness('E78.00', text('High cholesterol', 'Hoher Cholesterinspiegel', 'Висок холестерол')),
  illness('D50.9', text('Iron deficiency', 'Eisenmangel', 'Недостиг на желязо')),
  illness('M25.569', text('Knee pain', 'Knieschmerzen', 'Болка в коляното')),
  illness('G43.909', text('Migraine', 'Migräne', 'Мигрена')),
  illness('J18.9', text('Pneumonia', 'Lungenentzündung', 'Пневмония')),
  illness('B02.9', text('Shingles', 'Gürtelrose', 'Херпес зостер'), text('Herpes zoster')),
  illness('S93.409A', text('Sprained ankle', 'Verstauchter Knöchel', 'Навехнат глезен')),
  illness(
    'A08.4',
    text('Stomach flu', 'Magen-Darm-Grippe', 'Стомашен грип'),
    text('Viral gastroenteritis', 'Virale Gastroenteritis', 'Вирусен гастроентерит'),
  ),
  illness('J03.90', text('Tonsillitis', 'Mandelentzündung', 'Ангина'), text('Tonsillitis', 'Tonsillitis', 'Тонзилит')),
  illness('E10.9', text('Type 1 diabetes', 'Typ-1-Diabetes', 'Диабет тип 1')),
  illness('E11.9 E11.65', text('Type 2 diabetes', 'Typ-2-Diabetes', 'Диабет тип 2')),
  illness(
    'E03.9',
    text('Underactive thyroid', 'Schilddrüsen\u00adunterfunktion', 'Намалена функция на щитовидната жлеза'),
    text('Hypothyroidism', 'Hypothyreose', 'Хипотиреоидизъм'),
  ),
  illness('N39.0', text('Urinary tract infection', 'Harnwegsinfektion', 'Инфекция на пикочните пътища')),
];

/**
 * Leaves out the `rxName` key altogether when the illness has no medical name.
 */
export const namesOf = ({ name, rxName }: Illness, language: string) => ({
  name: inLanguage(name, language),
  ...(rxName && { rxName: inLanguage(rxName, language) }),
});

/**
 * Falls back to `name` because `Object.values` throws on undefined. The repeated spellings do no
 * harm, since they are only searched for a match.
 */
const spellings = ({ name, rxName }: Illness) =>
  [name, rxName ?? name].flatMap((entry) => Object.values(entry)).map(asTyped);

/** Returns the illness with this name. If there is none, returns those whose name contains it, such as both types of
 *  diabetes. */
export function illnessesNamed(typed: string): Illness[] {
  const wanted = asTyped(typed);
  // Every string contains the empty string, so without this check an empty search would return the
  // whole catalogue.
  if (wanted === '') return [];
  // An exact match in any language wins over partial ones: "flu" gives only Flu, although "Stomach
  // flu" contains it too.
  const exact = illnesses.filter((entry) => spellings(entry).includes(wanted));
  // "Hypertens" equals no spelling but is part of "Hypertension", so it finds high blood pressure.
  // Results keep the order of `illnesses`, and the list is empty when nothing matches.
  return exact.length > 0
    ? exact
    : illnesses.filter((entry) => spellings(entry).some((spelling) => spelling.includes(wanted)));
}
