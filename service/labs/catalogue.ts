/*
 * Keeps the laboratory tests and panels that the service knows and turns them into catalogue items
 * in one language. Two constant tables hold the data. An item is built anew at each call from its
 * id, which is looked up among the panels first and then among the tests. Panels name their tests
 * by id, so the two tables have to agree, and both draw their ids from one common set of numbers.
 * Favourites and search results take the same path, but lose a panel's children at the end of it.
 */
import type { LabCatalogItem } from '../../src/profile/model/lab-results';
import { inLanguage, type Text, text } from '../demo/texts';
import { aboutTests } from './about-tests';

/** Laboratory test. `range` has a lower and an upper limit, one of which may be missing. */
export interface LabTest {
  /**
   * `LabPanel.tests`, `FAVOURITES` and `aboutTests` refer to the test by this number, so a change
   * has to be made there too.
   */
  id: number;
  /** LOINC code */
  code: string;
  component: Text;
  /** name that distinguishes the test from another one with the same `component` */
  longName: Text;
  /**
   * Empty for a test without a unit, such as nitrite (164).
   */
  units: string;
  /**
   * Limits in `units`. LDL has [undefined, 3.4], so it has no lower limit; HDL has [1.2,
   * undefined], so it has no upper one.
   */
  range?: [from: number | undefined, to: number | undefined];
}

/**
 * Group of tests that is offered as one item. It has a single name, which its item shows as
 * `panel`, `component` and `longName` alike.
 */
export interface LabPanel {
  /**
   * Must differ from the ids of the tests too: a panel with the id 101 would hide haemoglobin,
   * because `catalogueItem` prefers panels.
   */
  id: number;
  code: string;
  name: Text;
  /**
   * Ids from `labTests`, in the order the children get. Each must exist there, because
   * `itemOfPanel` relies on it. A test may belong to several panels, as 101 does to the blood
   * count and the iron status.
   */
  tests: number[];
}

/**
 * Makes a row of the table. `longName` falls back to `component`, so only tests that need a
 * clearer name pass it. Nitrite has no range and passes `undefined` in its place to reach the last
 * parameter.
 */
const test = (
  id: number,
  code: string,
  component: Text,
  units: string,
  range?: LabTest['range'],
  longName = component,
): LabTest => ({ id, code, component, longName, units, range });

/**
 * Shared by the tests in blood (161) and in urine (162), whose names differ only in `longName`.
 */
const glucose = text('Glucose', 'Glukose', 'Глюкоза');
const protein = text('Protein', 'Eiweiß', 'Белтък');

/**
 * Ids must be unique, because `testOf` returns the first match. Search results keep the order of
 * this table.
 */
export const labTests: LabTest[] = [
  test(101, '718-7', text('Haemoglobin', 'Hämoglobin', 'Хемоглобин'), 'g/L', [120, 155]),
  test(102, '4544-3', text('Haematocrit', 'Hämatokrit', 'Хематокрит'), '%', [36, 46]),
  test(103, '789-8', text('Red blood cells', 'Rote Blutkörperchen', 'Еритроцити'), '10¹²/L', [3.9, 5.2]),
  test(104, '6690-2', text('White blood cells', 'Weiße Blutkörperchen', 'Левкоцити'), '10⁹/L', [4, 10]),
  test(105, '777-3', text('Platelets', 'Blutplättchen', 'Тромбоцити'), '10⁹/L', [150, 400]),
  test(106, '787-2', text('Mean cell volume', 'Mittleres Zellvolumen', 'Среден обем на еритроцитите'), 'fL', [80, 98]),

  test(111, '2093-3', text('Total cholesterol', 'Gesamtcholesterin', 'Общ холестерол'), 'mmol/L', [undefined, 5.2]),
  test(112, '2089-1', text('LDL cholesterol', 'LDL-Cholesterin', 'LDL холестерол'), 'mmol/L', [undefined, 3.4]),
  test(113, '2085-9', text('HDL cholesterol', 'HDL-Cholesterin', 'HDL холестерол'), 'mmol/L', [1.2, undefined]),
  test(114, '2571-8', text('Triglycerides', 'Triglyceride', 'Триглицериди'), 'mmol/L', [undefined, 1.7]),

  test(121, '2160-0', text('Creatinine', 'Kreatinin', 'Креатинин'), 'µmol/L', [45, 84]),
  test(122, '3094-0', text('Urea', 'Harnstoff', 'Урея'), 'mmol/L', [2.5, 7.8]),
  test(123, '33914-3', text('Kidney filtration (eGFR)', 'Filtration der Nieren (eGFR)', 'Филтрация (eGFR)'), 'mL/min', [
    60,
    undefined,
  ]),
  test(124, '2823-3', text('Potassium', 'Kalium', 'Калий'), 'mmol/L', [3.5, 5.1]),
  test(125, '2951-2', text('Sodium', 'Natrium', 'Натрий'), 'mmol/L', [136, 145]),

  test(131, '1742-6', text('ALT', 'ALT (GPT)', 'АЛАТ'), 'U/L', [undefined, 35]),
  test(132, '1920-8', text('AST', 'AST (GOT)', 'АСАТ'), 'U/L', [undefined, 35]),
  test(133, '2324-2', text('GGT', 'Gamma-GT', 'ГГТ'), 'U/L', [undefined, 40]),
  test(134, '1975-2', text('Bilirubin', 'Bilirubin', 'Билирубин'), 'µmol/L', [undefined, 21]),

  test(141, '3016-3', text('Thyrotropin (TSH)', 'Thyreotropin (TSH)', 'Тиреотропин (TSH)'), 'mIU/L', [0.4, 4]),
  test(
    142,
    '3024-7',
    text('Free thyroxine (FT4)', 'Freies Thyroxin (FT4)', 'Свободен тироксин (FT4)'),
    'pmol/L',
    [12, 22],
  ),

  test(151, '2498-4', text('Iron', 'Eisen', 'Желязо'), 'µmol/L', [10, 30]),
  test(152, '2276-4', text('Ferritin', 'Ferritin', 'Феритин'), 'µg/L', [15, 150]),

  test(161, '15074-8', glucose, 'mmol/L', [3.9, 5.6], text('Glucose in blood', 'Glukose im Blut', 'Глюкоза в кръвта')),
  test(
    162,
    '15076-3',
    glucose,
    'mmol/L',
    [undefined, 0.8],
    text('Glucose in urine', 'Glukose im Urin', 'Глюкоза в урината'),
  ),
  test(
    163,
    '2888-6',
    protein,
    'g/L',
    [undefined, 0.15],
    text('Protein in urine', 'Eiweiß im Urin', 'Белтък в урината'),
  ),
  test(
    164,
    '5802-4',
    text('Nitrite', 'Nitrit', 'Нитрити'),
    '',
    undefined,
    text('Nitrite in urine', 'Nitrit im Urin', 'Нитрити в урината'),
  ),

  test(171, '4548-4', text('Haemoglobin A1c', 'Hämoglobin A1c', 'Гликиран хемоглобин'), '%', [undefined, 5.7]),
  test(172, '1988-5', text('C-reactive protein', 'C-reaktives Protein', 'C-реактивен протеин'), 'mg/L', [undefined, 5]),
  test(173, '1989-3', text('Vitamin D', 'Vitamin D', 'Витамин D'), 'nmol/L', [50, 125]),
  test(174, '2132-9', text('Vitamin B12', 'Vitamin B12', 'Витамин B12'), 'pmol/L', [145, 569]),
  test(175, '3084-1', text('Uric acid', 'Harnsäure', 'Пикочна киселина'), 'µmol/L', [143, 339]),
  test(176, '19123-9', text('Magnesium', 'Magnesium', 'Магнезий'), 'mmol/L', [0.7, 1.05]),
];

export const labPanels: LabPanel[] = [
  {
    id: 1,
    code: '58410-2',
    name: text('Blood count', 'Blutbild', 'Кръвна картина'),
    tests: [101, 102, 103, 104, 105, 106],
  },
  { id: 2, code: '24331-1', name: text('Lipids', 'Blutfette', 'Липиден профил'), tests: [111, 112, 113, 114] },
  {
    id: 3,
    code: '24362-6',
    name: text('Kidney function', 'Nierenwerte', 'Бъбречна функция'),
    tests: [121, 122, 123, 124, 125],
  },
  {
    id: 4,
    code: '24325-3',
    name: text('Liver function', 'Leberwerte', 'Чернодробна функция'),
    tests: [131, 132, 133, 134],
  },
  {
    id: 5,
    code: '24348-5',
    name: text('Thyroid function', 'Schilddrüsenwerte', 'Функция на щитовидната жлеза'),
    tests: [141, 142],
  },
  { id: 6, code: '50190-8', name: text('Iron status', 'Eisenstatus', 'Железен статус'), tests: [151, 152, 101] },
  {
    id: 7,
    code: '24356-8',
    name: text('Urine test', 'Urinuntersuchung', 'Изследване на урина'),
    tests: [162, 163, 164],
  },
];

/** Ids of the panels and tests that patients add most often. */
const FAVOURITES = [1, 2, 3, 4, 5, 161, 171, 173, 172];

/**
 * Writes a limit as the language does: 3.9 becomes "3,9" in German. `Intl` keeps at most three
 * decimals by default, so a finer limit would be rounded.
 */
const number = (value: number, language: string) => new Intl.NumberFormat(language).format(value);

/**
 * Returns the range as patients read it, with the unit, or an empty text for a test without a
 * range.
 */
function rangeText({ range, units }: LabTest, language: string): string {
  if (!range) return '';
  // A missing limit becomes `false`, a present one a text. Even a limit of 0 would become "0",
  // which counts as true as a text, so the next line can simply test whether each limit is there.
  const [from, to] = range.map((limit) => limit !== undefined && number(limit, language));
  // In English, haemoglobin gives "120 – 155 g/L", LDL "< 3.4 mmol/L" and HDL "> 1.2 mmol/L". The
  // last case takes the lower limit for granted, so a range needs at least one limit.
  return `${from && to ? `${from} – ${to}` : to ? `< ${to}` : `> ${from}`} ${units}`;
}

const idOf = (id: number) => `lab-${id}`;

/**
 * Builds the item of a single test. `refs` points to the text for patients only if `aboutTests`
 * has one: 101 gets a reference to itself, 102 an empty list.
 */
function itemOfTest(test: LabTest, language: string): LabCatalogItem {
  const { id, code, component, longName, units } = test;
  return {
    id,
    _id: idOf(id),
    loinc: {
      id: code,
      component: inLanguage(component, language),
      longName: inLanguage(longName, language),
      units,
      curated: rangeText(test, language),
      refs: aboutTests[id] ? [{ test: id }] : [],
    },
  };
}

/**
 * Builds the item of a panel together with its tests, which are complete items of their own in the
 * same language.
 */
function itemOfPanel({ id, code, name, tests }: LabPanel, language: string): LabCatalogItem {
  const title = inLanguage(name, language);
  const children = tests.map((child) => itemOfTest(testOf(child)!, language));
  return { id, _id: idOf(id), panel: title, loinc: { id: code, component: title, longName: title }, children };
}

export const testOf = (id: number): LabTest | undefined => labTests.find((entry) => entry.id === id);

export const panelOf = (id: number): LabPanel | undefined => labPanels.find((entry) => entry.id === id);

/** Returns a panel with its tests, or a single test. */
export function catalogueItem(id: number, language: string): LabCatalogItem | undefined {
  // Both lookups run, but a panel wins. An id that neither table has gives `undefined`.
  const panel = panelOf(id);
  const single = testOf(id);
  return panel ? itemOfPanel(panel, language) : single && itemOfTest(single, language);
}

/** Returns an item as lists contain it, without a panel's tests: these are read when the panel is opened. */
const listed = ({ children: _, ...item }: LabCatalogItem): LabCatalogItem => item;

/**
 * Keeps the order of `FAVOURITES`. Each id there must be in one of the tables, or `listed` would
 * fail on `undefined`.
 */
export const favouriteItems = (language: string): LabCatalogItem[] =>
  FAVOURITES.map((id) => listed(catalogueItem(id, language)!));

/** Returns the panels and tests that `isWanted` accepts by their name. The name of a test is its `longName`. */
export const findItems = (isWanted: (name: Text) => boolean, language: string): LabCatalogItem[] =>
  [...labPanels, ...labTests]
    .filter((entry) => isWanted('longName' in entry ? entry.longName : entry.name))
    .map(({ id }) => listed(catalogueItem(id, language)!));
