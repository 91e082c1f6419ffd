import type { LanguageMap } from './language-map';

/** Laboratory result without the measured number. `value` is 0 for a result in range, negative if the result is too
 *  low, and positive if it is too high. */
export interface LabValue {
  /** LOINC code of the test. */
  loinc: string;
  value: number;
}

/** Data with which an interview begins. */
export interface BotStart {
  lang: string;
  labs: LabValue[];
  /** Names of symptoms, as the patient has chosen or typed them. */
  symptoms: string[];
  isMyself: boolean;
  age: number;
  gender: 'M' | 'F';
}

export type DetailType = 'location' | 'preceded' | 'after' | 'progress' | 'spread' | 'worse' | 'relieve';

/** Question about the details of a symptom. */
export interface DetailQuestion {
  type: DetailType;
  name: LanguageMap;
  answer: 'single' | 'multi';
  facts: { cuis: string[]; name: LanguageMap }[];
}

/** Medical concept that the service has recognized in the name of a symptom. */
export interface BotConcept {
  cui: string;
  /** 0 means that the symptom is present. */
  negStatus: number;
  askSeverity?: boolean;
  details?: DetailQuestion[];
}

/** Symptom that the patient may have besides those already named. */
export interface BotSuggestion {
  name: LanguageMap;
  /** Ids of the medical concepts that the symptom stands for. */
  cuis: string[];
  askSeverity?: boolean;
  details?: DetailQuestion[];
}

/** Answers about a symptom. Each list has the ids of the chosen concepts, and
 *  is missing if its question wasn't asked. */
export interface SymptomInfo {
  /** From 1 (very low) to 5 (very high). */
  severity?: number;
  /** From 1 (less than a day) to 5 (more than a year). */
  period: number;
  locations?: string[];
  preceded?: string[];
  after?: string[];
  progress?: string[];
  spread?: string[];
  worsening?: string[];
  relieving?: string[];
}

/** Symptoms that the patient has confirmed (`positive`) or denied (`negative`) in one round of questions. */
export interface BotRequestStep {
  positive: ({ cui: string } & SymptomInfo)[];
  negative: { cui: string }[];
}

export interface SummaryQuestion {
  question: LanguageMap;
  /** Texts for the grades 1 to 5, in this order. */
  values: LanguageMap[];
}

export interface SummaryQuestions {
  severity: SummaryQuestion;
  period: SummaryQuestion;
}

export interface BotConditions {
  dsyn: { icd10?: string; [field: string]: unknown }[];
  specialties: { name: string; count: number }[];
}

/** Response of the service. The next request has to contain all of it except
 *  `response`, because the service stores nothing. */
export interface BotResponse {
  error?: unknown;
  request: {
    initialSymptoms: { name: string; symptoms: BotConcept[] }[];
    steps: BotRequestStep[];
    [field: string]: unknown;
  };
  response?: {
    /** `nextStep`: number of rounds that follow this one. */
    nextQuery?: { suggestions: BotSuggestion[]; nextStep?: number };
    conditions?: BotConditions;
    summaryQuestions?: SummaryQuestions;
  };
  [field: string]: unknown;
}

/** Laboratory test. `tests` has exactly one entry: the LOINC code of the test, and the ids of its possible results. */
export interface CommonLabTest {
  name: LanguageMap;
  tests: { loinc: string; options: number[] }[];
}

/** Laboratory tests and panels that people add most often. */
export interface CommonLabTests {
  options: { optionId: number; name: LanguageMap }[];
  tests: CommonLabTest[];
  /** Tests that the panels consist of. */
  panelTests: CommonLabTest[];
  /** `tests`: LOINC codes. */
  panels: { name: LanguageMap; tests: string[] }[];
}
