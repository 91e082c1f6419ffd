import type { BotDetail, BotSummary } from '../model/bot-summary';

/** Answers about one symptom. `createSummary` copies them to the summary for the doctor. */
export interface FactRecord {
  /** Name of the symptom in the patient's language. */
  symptom: string;
  /** Index of the chosen answer, from 0. The same applies to `severity`. */
  period: number;
  severity?: number;
  details: BotDetail[];
}

/** Answers from one run of the symptom checker. */
export interface BotState extends Pick<BotSummary, 'labResults' | 'labResultsInNorm'> {
  genderId: BotSummary['genderId'];
  age: number;
  yearOfBirth: number;
  /** Symptoms of the condition that the patient wants to check. */
  conditionSymptoms?: string[];
  /** Symptoms with which the interview begins. */
  initialSymptoms: string[];
  factDetails: FactRecord[];
}

export const newBotState = (): BotState => ({
  genderId: 2,
  age: 0,
  yearOfBirth: 0,
  initialSymptoms: [],
  labResults: [],
  labResultsInNorm: [],
  factDetails: [],
});
