/*
 * Fills a person's records with a fixed medical history in one language. The facts count in days
 * before today, so the history stays equally recent whenever it is created. `addConditions` writes
 * two linked records for each illness, a condition and its treatment; `span` turns the day counts
 * into dates, and `schedule` adds the reminders of the treatment's items.
 */
import { newId, type Person } from '../world';
import { daysAgo, inLanguage, type Text, text } from './texts';

type Severity = 1 | 2 | 3 | 4 | 5;

interface SymptomFacts {
  name: Text;
  severity: Severity;
  /** days ago; still there without it */
  ended?: number;
}

/**
 * An item has no dates of its own: it begins and ends with its illness.
 */
interface ItemFacts {
  name: Text;
  /** 1 medicine, 2 medical aid, 3 therapy, 4 alternative medicine, 5 other */
  type: 1 | 2 | 3 | 4 | 5;
  /** hours of the day at which the patient is reminded */
  hours?: number[];
  /** days of the week, 0 is Sunday; every day without them */
  weekdays?: number[];
}

/**
 * Since days count backwards, `began` must be larger than `ended`, and the `ended` of a symptom
 * should lie between them.
 */
interface ConditionFacts {
  name: Text;
  severity: Severity;
  /** days ago */
  began: number;
  /**
   * Days ago; without it the illness is still active.
   */
  ended?: number;
  /**
   * The first symptom is the one that all items of the treatment are linked to, so the order
   * matters.
   */
  symptoms: SymptomFacts[];
  /**
   * Notes are dated three days ago, whatever the dates of the illness. On an illness that ended
   * earlier, they would be newer than its end.
   */
  notes?: Text[];
  items: ItemFacts[];
}

/**
 * Only illnesses that are still active have items with `hours`. The reminders that `schedule`
 * creates run until a year from now and don't look at `ended`, so hours on a past illness would
 * give it reminders that go on.
 */
const conditions: ConditionFacts[] = [
  {
    name: text('High blood pressure', 'Bluthochdruck', 'Високо кръвно налягане'),
    severity: 2,
    began: 240,
    symptoms: [
      { name: text('Headache', 'Kopfschmerzen', 'Главоболие'), severity: 2 },
      { name: text('Dizziness', 'Schwindel', 'Замаяност'), severity: 3, ended: 150 },
    ],
    notes: [
      text(
        'Measured at home every second morning: mostly below 135/85 now.',
        'Zu Hause jeden zweiten Morgen gemessen: jetzt meist unter 135/85.',
        'Меря у дома всяка втора сутрин: вече обикновено под 135/85.',
      ),
    ],
    items: [
      { name: text('Lisinopril 10 mg', 'Lisinopril 10 mg', 'Лизиноприл 10 мг'), type: 1, hours: [8] },
      { name: text('Evening walk', 'Abendspaziergang', 'Вечерна разходка'), type: 5, hours: [18], weekdays: [1, 3, 5] },
    ],
  },
  {
    name: text('Knee pain', 'Knieschmerzen', 'Болка в коляното'),
    severity: 3,
    began: 35,
    symptoms: [
      { name: text('Pain on the stairs', 'Schmerzen beim Treppensteigen', 'Болка по стълбите'), severity: 3 },
      { name: text('Swelling', 'Schwellung', 'Подуване'), severity: 2 },
    ],
    notes: [text('Worse after gardening.', 'Schlimmer nach der Gartenarbeit.', 'По-зле след работа в градината.')],
    items: [
      { name: text('Ibuprofen 400 mg', 'Ibuprofen 400 mg', 'Ибупрофен 400 мг'), type: 1, hours: [8, 20] },
      { name: text('Physiotherapy', 'Physiotherapie', 'Физиотерапия'), type: 3, hours: [10], weekdays: [2, 4] },
      { name: text('Knee support', 'Kniebandage', 'Наколенка'), type: 2 },
    ],
  },
  {
    name: text('Flu', 'Grippe', 'Грип'),
    severity: 4,
    began: 128,
    ended: 118,
    symptoms: [
      { name: text('Fever', 'Fieber', 'Висока температура'), severity: 4, ended: 123 },
      { name: text('Cough', 'Husten', 'Кашлица'), severity: 3, ended: 118 },
    ],
    items: [{ name: text('Paracetamol 500 mg', 'Paracetamol 500 mg', 'Парацетамол 500 мг'), type: 1 }],
  },
  {
    name: text('Hay fever', 'Heuschnupfen', 'Сенна хрема'),
    severity: 2,
    began: 300,
    ended: 210,
    symptoms: [{ name: text('Itchy eyes', 'Juckende Augen', 'Сърбеж в очите'), severity: 2, ended: 210 }],
    items: [{ name: text('Cetirizine 10 mg', 'Cetirizin 10 mg', 'Цетиризин 10 мг'), type: 1 }],
  },
  {
    name: text('Sprained ankle', 'Verstauchter Knöchel', 'Навехнат глезен'),
    severity: 3,
    began: 410,
    ended: 380,
    symptoms: [{ name: text('Ankle pain', 'Knöchelschmerzen', 'Болка в глезена'), severity: 3, ended: 380 }],
    items: [{ name: text('Cold packs', 'Kühlpackungen', 'Студени компреси'), type: 5 }],
  },
  {
    name: text('Shingles', 'Gürtelrose', 'Херпес зостер'),
    severity: 4,
    began: 560,
    ended: 530,
    symptoms: [{ name: text('Rash', 'Hautausschlag', 'Обрив'), severity: 4, ended: 530 }],
    items: [{ name: text('Aciclovir 800 mg', 'Aciclovir 800 mg', 'Ацикловир 800 мг'), type: 1 }],
  },
  {
    name: text('Back pain', 'Rückenschmerzen', 'Болки в гърба'),
    severity: 3,
    began: 700,
    ended: 650,
    symptoms: [{ name: text('Stiff back', 'Steifer Rücken', 'Скованост в гърба'), severity: 2, ended: 650 }],
    items: [{ name: text('Back exercises', 'Rückenübungen', 'Упражнения за гърба'), type: 3 }],
  },
  {
    name: text('Tonsillitis', 'Mandelentzündung', 'Ангина'),
    severity: 3,
    began: 820,
    ended: 808,
    symptoms: [{ name: text('Sore throat', 'Halsschmerzen', 'Възпалено гърло'), severity: 4, ended: 808 }],
    items: [{ name: text('Salt water gargle', 'Gurgeln mit Salzwasser', 'Гаргара със солена вода'), type: 4 }],
  },
];

/** When something began, and when it ended if it did. */
const span = (began: number, ended?: number) => ({
  isActive: ended === undefined,
  dateCreated: daysAgo(began),
  dateUpdated: daysAgo(ended ?? began),
  ...(ended !== undefined && { dateCompleted: daysAgo(ended) }),
});

/**
 * Days until reminders end. It is passed as a negative number of days ago, which gives a date in
 * the future.
 */
const YEAR = 365;

/**
 * Returns the fields about reminders, which `addConditions` spreads into an item. The first
 * reminders fall on the day on which the illness began.
 */
function schedule({ hours, weekdays }: ItemFacts, began: number) {
  // Weekdays have no effect without hours, because such an item gets no reminders at all.
  if (!hours) return { scheduledTimes: [], recurrence: { weeklyDays: [] }, pastTimes: [] };
  // 2 repeats on the given weekdays, 1 every day. An empty list of weekdays would also give 2, so
  // leave the field out for daily items.
  const patternType = weekdays ? 2 : 1;
  // Ibuprofen with the hours 8 and 20 gets two scheduled times 35 days ago and two past times
  // yesterday. Physiotherapy on the weekdays 2 and 4 gets one scheduled time, but no past ones,
  // since yesterday may not have been one of its days.
  return {
    scheduledTimes: hours.map((hour) => daysAgo(began, hour)),
    recurrence: {
      patternType,
      dailyType: 1,
      days: 1,
      weeks: 1,
      rangeType: 2,
      endAfter: 1,
      endBy: daysAgo(-YEAR),
      weeklyDays: weekdays ?? [],
    },
    // Yesterday's were taken in time; today's are still to come.
    pastTimes: weekdays
      ? []
      : hours.map((hour) => ({ isOnTime: true, isSkipped: false, assignedDate: daysAgo(1, hour) })),
  };
}

/** Illnesses of the last years, each with its treatment. */
export function addConditions(person: Person, language: string): void {
  // Names and notes are stored in this one language only, so the records don't follow a later
  // change of language.
  const say = (value: Text) => inLanguage(value, language);
  for (const { name, severity, began, ended, symptoms, notes = [], items } of conditions) {
    // Created before both records, because the treatment refers to the condition by this id. Each
    // call makes new ids and checks for no existing records, so a second call for the same person
    // would add the whole history again.
    const conditionId = newId();
    const times = span(began, ended);
    // Symptoms begin with the illness but end on their own. The dizziness ended 150 days ago and
    // is inactive, although the high blood pressure is still active. The ids made here are used
    // again in the treatment.
    const its = symptoms.map((symptom) => ({
      _id: newId(),
      name: say(symptom.name),
      severity: symptom.severity,
      ...span(began, symptom.ended),
    }));
    person.records('condition').push({
      _id: conditionId,
      name: say(name),
      severity,
      ...times,
      symptoms: its,
      notes: notes.map((note) => ({
        _id: newId(),
        text: say(note),
        type: 1,
        dateCreated: daysAgo(3),
        dateUpdated: daysAgo(3),
      })),
    });
    // Repeats the name and the creation date of the condition, so code that changes them in one
    // record must change the other too. `slice` links each item to the first symptom, and to none
    // if the illness has no symptoms.
    person.records('treatment').push({
      _id: newId(),
      conditionId,
      conditionName: say(name),
      conditionDateCreated: times.dateCreated,
      ...times,
      items: items.map((item) => ({
        _id: newId(),
        name: say(item.name),
        type: item.type,
        ...times,
        ...schedule(item, began),
        symptoms: its.slice(0, 1).map((symptom) => ({ symptomId: symptom._id, symptomName: symptom.name })),
      })),
    });
  }
}
