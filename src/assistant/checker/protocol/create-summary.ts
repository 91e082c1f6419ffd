import type { BotConditions, SummaryQuestion, SummaryQuestions } from '../../model/bot-protocol';
import type { BotDetail, BotSummary } from '../../model/bot-summary';
import { inLanguage, type LanguageMap } from '../../model/language-map';
import type { BotState, FactRecord } from '../bot-state';
import type { BotService } from './bot-service';

type Names = Pick<BotService, 'negativeSymptoms' | 'positiveSymptoms'>;

/** Returns the summary of an interview for the patient and the doctor. */
export function createSummary(
  names: Names,
  { factDetails, genderId, labResults, labResultsInNorm, yearOfBirth }: BotState,
  { dsyn, specialties }: BotConditions,
  questions: SummaryQuestions,
): BotSummary {
  return {
    dsyn,
    present: unique(names.positiveSymptoms).flatMap((name) => {
      // `name` is the patient's own text if the patient entered the symptom. `factDetails` has the name that the
      // service returned. If the service has renamed the symptom, no entry is found, and the summary leaves the symptom
      // out.
      const fact = factDetails.find(({ symptom }) => isSame(symptom, inLanguage(name)));
      return fact ? { name, details: detailsOf(fact, questions) } : [];
    }),
    absent: unique(names.negativeSymptoms).map((name) => ({ name })),
    labResults,
    labResultsInNorm,
    yearOfBirth,
    genderId,
    specialties: [...specialties].sort((a, b) => b.count - a.count).map(({ name }) => name),
  };
}

function detailsOf({ details, period, severity }: FactRecord, questions: SummaryQuestions): BotDetail[] {
  const graded = severity === undefined ? [] : [answerTo(questions.severity, severity)];
  return [answerTo(questions.period, period), ...graded, ...details];
}

const answerTo = ({ question, values }: SummaryQuestion, place: number): BotDetail => ({
  question,
  answer: { present: [values[place]!], absent: [] },
});

const isSame = (name: string, other: string): boolean => name.toLowerCase() === other.toLowerCase();

/** Removes repeated names, because a symptom is added once for each of its medical codes. */
const unique = (names: LanguageMap[]): LanguageMap[] => [
  ...new Map(names.map((name) => [JSON.stringify(name), name])).values(),
];
