/*
 * Lays out a hospital's letter about a stay as a PDF in the language of `facts`. The wording and
 * the measurements are constants here, while name, birthday, allergies, doctor and medicines come
 * from `facts`, which also puts texts, numbers and days into that language. `hospitalReport`
 * begins a paper and adds part after part. Each call continues where the one before ended, so the
 * order of the calls is the order on paper. Saving comes last, because it numbers the finished
 * pages.
 */
import { catalogueItem } from '../../labs/catalogue';
import { text } from '../texts';
import { type OnPaper, printed } from './on-paper';
import { PdfPaper } from './pdf-paper';

const TITLE = text('Report of a stay in hospital', 'Krankenhausbericht', 'Епикриза');
/**
 * Days from admission to the date of the paper. The first entry of `curve` has the same number of
 * days, so that the measurements begin on the day of admission; change both together.
 */
const NIGHTS = 3;

/** Laboratory tests with their values at admission and at discharge. */
const laboratory: [test: number, first: number, last: number, digits?: number][] = [
  [101, 149, 133],
  [104, 11.2, 7.8, 1],
  [125, 134, 139],
  [124, 3.3, 4.2, 1],
  [121, 98, 72],
  [172, 24, 6],
];

/** Measurements that the nurses wrote down. Days are counted back from the last one. */
const curve: [day: number, hour: number, pulse: number, pressure: string, temperature: number][] = [
  [3, 14, 98, '108/68', 38.6],
  [3, 20, 92, '112/70', 38.4],
  [2, 8, 86, '118/74', 37.9],
  [2, 20, 82, '124/78', 37.6],
  [1, 8, 78, '132/82', 37.1],
  [1, 20, 76, '138/86', 36.9],
  [0, 8, 74, '144/90', 36.7],
];

const headings = {
  diagnoses: text('Diagnoses', 'Diagnosen', 'Диагнози'),
  summary: text('Summary', 'Zusammenfassung', 'Обобщение'),
  admission: text('On admission', 'Bei der Aufnahme', 'При приемането'),
  laboratory: text('Laboratory', 'Labor', 'Лаборатория'),
  course: text('Course', 'Verlauf', 'Ход на лечението'),
  medicines: text('Medicines from now on', 'Medikamente ab jetzt', 'Лекарства оттук нататък'),
  advice: text('What comes next', 'Wie es weitergeht', 'Какво следва'),
};

/**
 * Each entry becomes a paragraph of its own. The numbers are part of the texts, as `write` adds
 * none, so a new entry in the middle means renumbering the later ones in all three languages.
 */
const diagnoses = [
  text(
    '1. Acute viral gastroenteritis (A08.4)',
    '1. Akute virale Gastroenteritis (A08.4)',
    '1. Остър вирусен гастроентерит (A08.4)',
  ),
  text('2. Loss of fluids (E86)', '2. Flüssigkeitsmangel (E86)', '2. Обезводняване (E86)'),
  text(
    '3. Underactive thyroid, treated (E03.9)',
    '3. Schilddrüsenunterfunktion, behandelt (E03.9)',
    '3. Намалена функция на щитовидната жлеза, лекувана (E03.9)',
  ),
];

/**
 * The second paragraph must agree with `curve`, where the pressure rises from 108/68 at admission
 * to 144/90 on the last morning. If those values change, this text and the fourth piece of advice
 * may no longer fit.
 */
const summary = [
  text(
    'The patient came to our emergency department with vomiting and watery diarrhoea since the night before. She could no longer keep down any liquid and felt faint when she stood up. With infusions she recovered within two days, and she went home in good condition.',
    'Die Patientin kam mit Erbrechen und wässrigem Durchfall seit der Nacht in unsere Notaufnahme. Sie konnte keine Flüssigkeit mehr bei sich behalten, und beim Aufstehen wurde ihr schwarz vor Augen. Mit Infusionen erholte sie sich innerhalb von zwei Tagen und ging in gutem Zustand nach Hause.',
    'Пациентката постъпи в спешното ни отделение с повръщане и воднисти изхождания от предишната нощ. Не задържаше никакви течности и при изправяне ѝ прилошаваше. С вливания се възстанови за два дни и беше изписана в добро състояние.',
  ),
  text(
    'Her blood pressure, low at first, was above the normal range on the last day. We ask the family doctor to check it again.',
    'Der anfangs niedrige Blutdruck lag am letzten Tag über dem Normalbereich. Wir bitten um eine Kontrolle in der Hausarztpraxis.',
    'Кръвното налягане, ниско в началото, последния ден беше над нормата. Молим семейния лекар да го провери отново.',
  ),
];

const admission = [
  text(
    'Awake and oriented, tired. Dry tongue, skin folds stay for a moment. The belly is soft, with slight pain around the navel and lively bowel sounds; no resistance. Heart and lungs without findings.',
    'Wach und orientiert, müde. Trockene Zunge, Hautfalten bleiben kurz stehen. Der Bauch ist weich, um den Nabel leicht druckschmerzhaft, mit lebhaften Darmgeräuschen und ohne Abwehrspannung. Herz und Lunge ohne Befund.',
    'В съзнание и ориентирана, уморена. Сух език, кожната гънка се задържа за момент. Коремът е мек, леко болезнен около пъпа, с живи чревни шумове, без мускулна защита. Сърце и бял дроб без отклонения.',
  ),
  text(
    'Ultrasound of the belly: liver, gallbladder, pancreas and kidneys look normal. Stool sample: norovirus.',
    'Ultraschall des Bauchs: Leber, Gallenblase, Bauchspeicheldrüse und Nieren unauffällig. Stuhlprobe: Noroviren.',
    'Ехография на корема: черен дроб, жлъчка, панкреас и бъбреци без особености. Проба от изпражнения: норовирус.',
  ),
];

const course = [
  text(
    'First day: three litres of electrolyte infusion and medicine against the vomiting, which stopped in the evening. Second day: tea, rusks and a rehydration solution, well tolerated. Third day: light meals, the infusion was ended. No antibiotics were needed.',
    'Erster Tag: drei Liter Elektrolytlösung als Infusion und ein Mittel gegen das Erbrechen, das am Abend aufhörte. Zweiter Tag: Tee, Zwieback und eine Trinklösung mit Elektrolyten, gut vertragen. Dritter Tag: leichte Kost, Ende der Infusionen. Antibiotika waren nicht nötig.',
    'Първи ден: три литра електролитен разтвор венозно и лекарство против повръщането, което спря вечерта. Втори ден: чай, сухари и разтвор за рехидратация, понесени добре. Трети ден: лека храна, край на вливанията. Не бяха нужни антибиотици.',
  ),
];

/**
 * The items count from the day of the paper: "until the evening" means the evening of that day.
 */
const advice = [
  text(
    '1. Drink at least two litres a day, and go on with the rehydration solution until the evening.',
    '1. Trinken Sie mindestens zwei Liter am Tag, bis heute Abend auch noch die Elektrolytlösung.',
    '1. Пийте поне два литра на ден, а до довечера и разтвора за рехидратация.',
  ),
  text(
    '2. Light meals for another week; no milk for three days.',
    '2. Noch eine Woche leichte Kost, drei Tage lang keine Milch.',
    '2. Още една седмица лека храна, три дни без мляко.',
  ),
  text(
    '3. Wash your hands often: others can catch it from you for two more days.',
    '3. Waschen Sie oft die Hände: Noch zwei Tage lang können Sie andere anstecken.',
    '3. Мийте често ръцете си: още два дни можете да заразите други хора.',
  ),
  text(
    '4. Have your blood pressure measured in the next weeks.',
    '4. Lassen Sie in den nächsten Wochen Ihren Blutdruck messen.',
    '4. През следващите седмици измерете кръвното си налягане.',
  ),
  text(
    'Please come back at once if you can’t keep down any liquid, if you have blood in your stool, or if you feel faint.',
    'Bitte kommen Sie sofort wieder, wenn Sie nichts mehr bei sich behalten, Blut im Stuhl haben oder Ihnen schwindlig wird.',
    'Елате веднага, ако не задържате течности, ако има кръв в изпражненията или ако Ви прилошава.',
  ),
];

/** Draws the report that the ward wrote on the last day of the stay. */
export async function hospitalReport(facts: OnPaper): Promise<Buffer> {
  // `say` can be taken out of `facts` and handed to `map`, because it is an arrow function in a
  // field and keeps its `this`. A method such as `before` would lose it.
  const { say } = facts;
  const paper = await PdfPaper.begin(TITLE, facts);
  // With two columns, `table` prints the left one in bold and treats no row as a head. The last
  // argument holds distances in points from the left margin. On a paper of the 10th, the stay runs
  // from the 7th to the 10th. The doctor's code must exist in the list of doctors, or the lookup
  // throws.
  paper.table(
    [
      [say(text('Patient', 'Patientin', 'Пациентка')), facts.name],
      [say(text('Date of birth', 'Geburtsdatum', 'Дата на раждане')), facts.birthday],
      [say(text('Stay', 'Aufenthalt', 'Престой')), `${facts.before(NIGHTS)} – ${facts.before()}`],
      [
        say(text('Department', 'Abteilung', 'Отделение')),
        say(text('Internal medicine', 'Innere Medizin', 'Вътрешни болести')),
      ],
      [say(text('Family doctor', 'Hausarzt', 'Семеен лекар')), facts.doctor('PETROV')],
      [say(text('Allergies', 'Allergien', 'Алергии')), facts.allergies],
    ],
    [0, 130],
  );
  paper.heading(headings.diagnoses);
  paper.write(...diagnoses);
  paper.heading(headings.summary);
  paper.write(...summary);
  paper.heading(headings.admission);
  paper.write(...admission);

  // Starts the laboratory on a fresh page even if there is room left on the current one.
  paper.newPage();
  paper.heading(headings.laboratory);
  const columns = [
    text('Test', 'Test', 'Показател'),
    text('Admission', 'Aufnahme', 'Приемане'),
    text('Discharge', 'Entlassung', 'Изписване'),
    text('Reference', 'Referenz', 'Норма'),
  ];
  // Builds one row for each test. Without `digits`, 149 is printed as "149". With one digit, 11.2
  // becomes "11.2" in English and "11,2" in German, and a whole number would get a zero after the
  // separator.
  const values = laboratory.map(([test, first, last, digits]) => {
    // Names and reference ranges come from the catalogue. Each test number in `laboratory` must
    // exist there, or this line throws and there is no report. A test without a reference range
    // gets an empty cell.
    const { component, curated = '' } = catalogueItem(test, facts.language)!.loinc;
    return [component, facts.number(first, digits), facts.number(last, digits), printed(curated)];
  });
  // The names of the columns must be the first row, since `table` prints that row in bold when
  // there are more than two columns. Cells aren't wrapped: the name of a test has 190 points
  // before it runs into the next value.
  paper.table([columns.map(say), ...values], [0, 190, 270, 350]);
  paper.heading(headings.course);
  paper.write(...course);
  const measured = [
    text('Time', 'Zeit', 'Време'),
    text('Pulse', 'Puls', 'Пулс'),
    text('Blood pressure', 'Blutdruck', 'Кръвно налягане'),
    text('Temperature', 'Temperatur', 'Температура'),
  ];
  // In English, the first row reads "14:00" after the date of three days earlier, then "98",
  // "108/68" and "38.6 °C". Hours aren't padded, so eight o'clock is "8:00".
  const rows = curve.map(([day, hour, pulse, pressure, temperature]) => [
    `${facts.before(day)}, ${hour}:00`,
    String(pulse),
    pressure,
    `${facts.number(temperature, 1)} °C`,
  ]);
  paper.table([measured.map(say), ...rows], [0, 190, 270, 390]);

  paper.newPage();
  paper.heading(headings.medicines);
  // The names are bold and the hours plain, as in the first table. A medicine that ends by the
  // evening after the paper's date is left out. Without any medicines, the heading stands alone.
  paper.table(facts.medicines, [0, 250]);
  paper.heading(headings.advice);
  paper.write(...advice);
  paper.write(
    text(''),
    text('Dr. Helen Marsh, ward physician', 'Dr. Helen Marsh, Stationsärztin', 'Д-р Хелън Марш, лекуващ лекар'),
  );
  return paper.save();
}
