import type { Condition, Treatment, TreatmentItem, TreatmentPastTime } from '../../../src/records';
import { type Entity, newId, type Person } from '../../world';
import { daysAgo, inLanguage, type Text } from '../texts';
import { pastEvents } from './history';
import type { Course, Illness, ItemFacts } from './illness';

type Say = (value: Text) => string;

/** Returns the present severity and the former ones, in the form in which the service stores them. */
const severities = (course: Course) => ({
  severity: course.at(-1)![1],
  oldSeverities: course.slice(1).map(([day], index) => ({ oldValue: course[index]![1], dateChanged: daysAgo(day) })),
});

/** Returns the fields that say when a condition, symptom or treatment began, and when it ended if it has. */
const span = (began: number, ended?: number, changed = began) => ({
  isActive: ended === undefined,
  dateCreated: daysAgo(began),
  dateUpdated: daysAgo(ended ?? changed),
  ...(ended !== undefined && { dateCompleted: daysAgo(ended) }),
});

/** Returns `hour` o'clock on the day `day` days ago, even if this time is still to come today. */
function atHour(day: number, hour: number): string {
  const date = new Date();
  date.setHours(hour, 0, 0, 0);
  date.setDate(date.getDate() - day);
  return date.toISOString();
}

const YEAR = 365;
/** Days since the last renewal of a schedule. Schedules end after a year, so longer treatments have been renewed. */
const RENEWED = 30;

/** Returns whether the patient has skipped the doses of a day, which happens now and then. */
const isSkipped = (day: number) => day % 17 === 9;

/** Returns the patient's answers to reminders, from `first` days ago until yesterday at the latest. */
function answers({ hours = [], weekdays, forgotten = 0 }: ItemFacts, first: number, ended = 0): TreatmentPastTime[] {
  const list: TreatmentPastTime[] = [];
  for (let day = first; day > Math.max(ended, forgotten); day--)
    for (const hour of hours) {
      const assignedDate = atHour(day, hour);
      if (!weekdays || weekdays.includes(new Date(assignedDate).getDay()))
        list.push({ isOnTime: true, isSkipped: isSkipped(day), assignedDate });
    }
  return list;
}

function schedule(facts: ItemFacts, from: number) {
  const { hours, weekdays, ended, reminded = from } = facts;
  if (!hours) return { scheduledTimes: [], recurrence: { weeklyDays: [] as [] }, pastTimes: [] };
  const first = reminded - 1;
  const { renewed = ended === undefined ? Math.min(first, RENEWED) : first } = facts;
  return {
    scheduledTimes: hours.map((hour) => atHour(renewed, hour)),
    recurrence: {
      patternType: weekdays ? (2 as const) : (1 as const),
      dailyType: 1 as const,
      days: 1,
      weeks: 1,
      rangeType: 2 as const,
      endAfter: 10,
      endBy: atHour(ended ?? renewed - YEAR, 12),
      weeklyDays: weekdays ?? [],
    },
    pastTimes: answers(facts, first, ended),
  };
}

const latest = (...dates: string[]): string => dates.toSorted().at(-1)!;

function conditionOf({ name, named, course, ended, symptoms, notes = [] }: Illness, say: Say): Condition {
  const its = symptoms.map((entry) => ({
    _id: newId(),
    name: say(entry.name),
    ...severities(entry.course),
    ...span(entry.course[0]![0], entry.ended, entry.course.at(-1)![0]),
  }));
  const written = notes.map(({ day, text }) => {
    const date = daysAgo(day, 19);
    return { _id: newId(), text: say(text), type: 1 as const, dateCreated: date, dateUpdated: date };
  });
  const own = span(course[0]![0], ended, course.at(-1)![0]);
  const changes = ended === undefined ? [...its, ...written].map(({ dateUpdated }) => dateUpdated) : [];
  return {
    _id: newId(),
    name: say(name),
    ...severities(course),
    ...own,
    dateUpdated: latest(own.dateUpdated, ...changes),
    symptoms: its,
    notes: written,
    ...(named !== undefined && { oldNames: [{ oldValue: '', dateChanged: daysAgo(named) }] }),
  };
}

function treatmentOf(
  { _id, name, symptoms, ...condition }: Condition,
  { course, items }: Illness,
  say: Say,
): Treatment {
  const { isActive, dateCreated, dateCompleted } = condition;
  const its = items.map((facts): TreatmentItem => {
    const { from = course[0]![0], ended, type, against = [0] } = facts;
    return {
      _id: newId(),
      name: say(facts.name),
      type,
      ...span(from, ended),
      ...schedule(facts, from),
      symptoms: against.flatMap((place) => {
        const symptom = symptoms[place];
        return symptom ? { symptomId: symptom._id, symptomName: symptom.name } : [];
      }),
    };
  });
  return {
    _id: newId(),
    conditionId: _id,
    conditionName: name,
    conditionDateCreated: dateCreated,
    isActive,
    dateCreated,
    dateUpdated: dateCompleted ?? latest(dateCreated, ...its.map(({ dateUpdated }) => dateUpdated)),
    ...(dateCompleted && { dateCompleted }),
    items: its,
  };
}

/** Replaces all illnesses of a person by `illnesses`, with their treatments and their history. */
export function giveIllnesses(person: Person, illnesses: Illness[], language: string): void {
  const conditions = illnesses.map((illness) => conditionOf(illness, (value) => inLanguage(value, language)));
  const treatments = illnesses.map((illness, index) =>
    treatmentOf(conditions[index]!, illness, (value) => inLanguage(value, language)),
  );
  const replace = (kind: string, records: object[]) => {
    const list = person.records(kind);
    list.splice(0, list.length, ...(records as Entity[]));
  };
  replace('condition', conditions);
  replace('treatment', treatments);
  person.addOlder('action', () => pastEvents(person));
}
