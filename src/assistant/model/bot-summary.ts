import type { LanguageMap } from './language-map';

/** Result of the symptom checker. The application for doctors reads it too, so its fields must not change. */
export interface BotSummary {
  /** Possible conditions, as the service has returned them. */
  dsyn: { icd10?: string; [field: string]: unknown }[];
  present: { name: LanguageMap; details: BotDetail[] }[];
  absent: { name: LanguageMap }[];
  labResults: BotLabResult[];
  labResultsInNorm: BotLabResult[];
  yearOfBirth: number;
  /** 1: male, 2: female. */
  genderId: 1 | 2;
  /** Names of the medical specialties that the service suggests, sorted by their `count` in `BotConditions`: the
   *  highest `count` comes first. */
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
