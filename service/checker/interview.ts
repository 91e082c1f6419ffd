/*
 * Runs a symptom interview without keeping anything between calls: it turns the patient's words
 * into known findings, suggests further ones to ask about, and finally names likely illnesses with
 * the specialties that treat them. `begin` makes the state, and the patient's answers arrive as
 * its steps. Both `nextQuery` and `outcome` hand this state to `judge`, which scores the illnesses
 * of `pictures` afresh. `open` then picks unanswered signs of the best ones as the next questions.
 */
import type {
  BotConditions,
  BotRequestStep,
  BotResponse,
  BotStart,
  BotSuggestion,
  SummaryQuestions,
} from '../../src/assistant';
import { specialtyNames } from '../demo/property-tags';
import { inLanguage, type Text, text } from '../demo/texts';
import { type FindingId, findingOf, findingsIn } from './findings';
import { type Picture, pictures } from './pictures';

/** State of an interview. Each request contains it, because the service doesn't store it. */
export interface Interview {
  start: BotStart;
  initialSymptoms: BotResponse['request']['initialSymptoms'];
  /**
   * The number of entries also decides how many rounds `nextQuery` announces.
   */
  steps: BotRequestStep[];
}

const ROUNDS = 3;
const MOST_SUGGESTIONS = 5;
const MOST_CONDITIONS = 3;
/** Number of points by which the likeliest illness must lead, so that the interview asks no more questions. */
const CLEAR_LEAD = 5;
/**
 * Patients below this age count as children. At exactly 16, all illnesses are considered.
 */
const CHILDHOOD = 16;
/** Illnesses that this symptom checker never suggests for children: high blood pressure, heart attack and type 2
 *  diabetes. */
const OF_ADULTS = ['I10', 'I21.9', 'E11.9'];

export function begin(start: BotStart): Interview {
  const initialSymptoms = start.symptoms.map((name) => {
    const known = findingsIn(name);
    // A symptom that the checker doesn't know stays in the interview in the patient's own words, because the doctor
    // reads it.
    const ids = known.length ? known : [name];
    // One name can yield several findings, each with questions of its own. For an unknown symptom,
    // the patient's words themselves serve as `cui`.
    return { name, symptoms: ids.map((cui) => ({ cui, negStatus: 0, ...questionsOf(cui) })) };
  });
  return { start, initialSymptoms, steps: [] };
}

function questionsOf(id: string): Pick<BotSuggestion, 'askSeverity' | 'details'> {
  // An unknown finding still gets the question about its severity, but none about details. A known
  // one gets it only if its entry says so.
  const { details = [], hasSeverity = false } = findingOf(id) ?? { hasSeverity: true };
  return { askSeverity: hasSeverity, details };
}

/** Returns the questions that help to distinguish the likely illnesses, and the number of rounds that follow. */
export function nextQuery(interview: Interview): { suggestions: BotSuggestion[]; nextStep: number } {
  const { answered, ranked } = judge(interview);
  const [first, second] = ranked;
  // Takes four illnesses whatever their scores, so there are questions even before the first
  // answer, when all scores can be 0.
  const likely = ranked.slice(0, 4).map(({ picture }) => picture);
  const suggestions = open(likely, answered).map((id) => ({
    name: { ...findingOf(id)!.name },
    cuis: [id],
    ...questionsOf(id),
  }));
  // Needs at least two illnesses after the age filter of `judge`. Scores of 9 and 4 end the
  // interview, 9 and 4.2 don't.
  const isClear = first!.score - second!.score >= CLEAR_LEAD;
  // Without steps this gives 3, after one step 2, and from the third step on 0.
  return { suggestions, nextStep: isClear || !suggestions.length ? 0 : Math.max(0, ROUNDS - interview.steps.length) };
}

/** Returns the symptoms that the interview hasn't asked about yet. They come from each likely illness in turn, the
 *  most typical ones first. */
function open(likely: Picture[], answered: Set<string>): FindingId[] {
  const lists = likely.map(({ signs }) =>
    (Object.entries(signs) as [FindingId, number][])
      .filter(([id]) => !answered.has(id))
      .toSorted(([, a], [, b]) => b - a)
      .map(([id]) => id),
  );
  const longest = Math.max(0, ...lists.map(({ length }) => length));
  // Takes the first sign of each list, then the second of each, and so on; a list that has run out
  // adds nothing.
  const inTurn = Array.from({ length: longest }, (_, index) => lists.flatMap((list) => list[index] ?? []));
  // Removes repeats before cutting, so a sign that several illnesses share takes up only one of
  // the places.
  return [...new Set(inTurn.flat())].slice(0, MOST_SUGGESTIONS);
}

export function outcome(interview: Interview): { conditions: BotConditions; summaryQuestions: SummaryQuestions } {
  const { age, lang } = interview.start;
  const { ranked } = judge(interview);
  const best = ranked[0]!.score;
  // With a best score of 9, scores of 9, 4 and 2 leave the first two. If the best score is 0 or
  // less, no illness remains, and both lists of the result are empty.
  const likely = ranked.filter(({ score }) => score > 0 && score >= best / 3).slice(0, MOST_CONDITIONS);
  const counts = new Map<string, number>();
  for (const { picture, score } of likely) {
    const specialty = picture.specialty === 'general' && age < CHILDHOOD ? 'paediatrics' : picture.specialty;
    const name = inLanguage(specialtyNames[specialty], lang);
    counts.set(name, (counts.get(name) ?? 0) + score);
  }
  return {
    conditions: {
      dsyn: likely.map(({ picture }) => ({ icd10: picture.code })),
      specialties: [...counts].map(([name, count]) => ({ name, count })),
    },
    summaryQuestions,
  };
}

function judge({ start, steps }: Interview) {
  // Drops ids that the checker doesn't know. Otherwise each of them would count as unexplained and
  // cost every illness a point.
  const present = new Set(steps.flatMap(({ positive }) => positive.map(({ cui }) => cui)).filter(findingOf));
  const absent = new Set(steps.flatMap(({ negative }) => negative.map(({ cui }) => cui)));
  // Collects all values of the positive answers, with arrays flattened, but only ids from an
  // illness's `details` are looked up in it.
  const told = new Set(steps.flatMap(({ positive }) => positive.flatMap((entry) => Object.values(entry).flat())));
  const scoreOf = ({ details = [], labs = {}, signs }: Picture): number => {
    const weights = Object.entries(signs);
    const speaksFor = weights.filter(([id]) => present.has(id)).reduce((sum, [, weight]) => sum + weight, 0);
    const speaksAgainst = weights.filter(([id]) => absent.has(id)).reduce((sum, [, weight]) => sum + weight, 0);
    const unexplained = [...present].filter((id) => !(id in signs)).length;
    // A result in range has the sign 0 and never fits, because `labs` holds only -1 and 1.
    const fitting = start.labs.filter(({ loinc, value }) => Math.sign(value) === labs[loinc]).length;
    // With fever and cough present and headache absent, J11.1 gets 3 + 2 - 2 / 5 = 4.6. J30.1 gets
    // 1 for the cough and loses 1 for the unexplained fever, which makes 0.
    return speaksFor - speaksAgainst / 5 - unexplained + details.filter((id) => told.has(id)).length + 4 * fitting;
  };
  // The sort is stable, so illnesses with equal scores keep their order in `pictures`.
  const ranked = pictures
    .filter(({ code }) => start.age >= CHILDHOOD || !OF_ADULTS.includes(code))
    .map((picture) => ({ picture, score: scoreOf(picture) }))
    .toSorted((a, b) => b.score - a.score);
  return { ranked, answered: new Set([...present, ...absent]) };
}

const choices = (question: Text, values: Text[]) => ({
  question: { ...question },
  values: values.map((value) => ({ ...value })),
});

/**
 * Built once, in all languages. Every outcome contains this same object, so callers mustn't change
 * it.
 */
const summaryQuestions: SummaryQuestions = {
  severity: choices(text('How strong is it?', 'Wie stark ist es?', 'Колко е силно?'), [
    text('Very low', 'Sehr leicht', 'Много слабо'),
    text('Low', 'Leicht', 'Слабо'),
    text('Medium', 'Mittel', 'Средно'),
    text('High', 'Schwer', 'Силно'),
    text('Very high', 'Sehr schwer', 'Много силно'),
  ]),
  period: choices(text('Since when?', 'Seit wann?', 'Откога?'), [
    text('Less than one day', 'Weniger als einen Tag', 'По-малко от ден'),
    text('One day to one week', 'Einen Tag bis eine Woche', 'От ден до седмица'),
    text('One week to one month', 'Eine Woche bis einen Monat', 'От седмица до месец'),
    text('One month to one year', 'Einen Monat bis ein Jahr', 'От месец до година'),
    text('More than one year', 'Länger als ein Jahr', 'Повече от година'),
  ]),
};
