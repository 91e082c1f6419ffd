import type { BotDetail, BotSummary } from '../model/bot-summary';

/** What was told about one symptom, as the doctor will read it. */
export interface FactRecord {
  /** its name in the patient's language */
  symptom: string;
  /** places of the answers, from 0 */
  period: number;
  severity?: number;
  details: BotDetail[];
}

/** All that was answered in one run, except what the service has already. */
export interface BotState extends Pick<BotSummary, 'labResults' | 'labResultsInNorm'> {
  genderId: BotSummary['genderId'];
  age: number;
  yearOfBirth: number;
  /** of the condition that the patient wants to check */
  conditionSymptoms?: string[];
  /** what the interview begins with */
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
