import type { LanguageMap } from './language-map';

/** Outcome of the symptom checker. Doctors read it too, so its fields are fixed. */
export interface BotSummary {
  /** possible conditions, as the service answered them */
  dsyn: { icd10?: string; [field: string]: unknown }[];
  present: { name: LanguageMap; details: BotDetail[] }[];
  absent: { name: LanguageMap }[];
  labResults: BotLabResult[];
  labResultsInNorm: BotLabResult[];
  yearOfBirth: number;
  /** 1 male, 2 female */
  genderId: 1 | 2;
  /** most frequent first */
  specialties: string[];
}

export interface BotDetail {
  question: LanguageMap;
  answer: { present: (LanguageMap | { noneOfTheseAnswer: LanguageMap })[]; absent: LanguageMap[] };
  symptoms?: string[];
}

export interface BotLabResult {
  name: LanguageMap;
  resultText: LanguageMap;
  css: { isNormal: boolean; isLow: boolean; isHigh: boolean };
}
