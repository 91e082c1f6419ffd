import type { LanguageMap } from './language-map';

/** A lab value without its number: 0 in range, below 0 low, above 0 high. */
export interface LabValue {
  /** international code of the test */
  loinc: string;
  value: number;
}

/** What an interview begins with. */
export interface BotStart {
  lang: string;
  labs: LabValue[];
  /** names as they were chosen or typed */
  symptoms: string[];
  isMyself: boolean;
  age: number;
  gender: 'M' | 'F';
}

export type DetailType = 'location' | 'preceded' | 'after' | 'progress' | 'spread' | 'worse' | 'relieve';

/** Asks more about a symptom. */
export interface DetailQuestion {
  type: DetailType;
  name: LanguageMap;
  answer: 'single' | 'multi';
  facts: { cuis: string[]; name: LanguageMap }[];
}

/** A medical concept that the service has recognised in a symptom's name. */
export interface BotConcept {
  cui: string;
  /** 0: present */
  negStatus: number;
  askSeverity?: boolean;
  details?: DetailQuestion[];
}

/** What may apply as well. One may stand for several concepts. */
export interface BotSuggestion {
  name: LanguageMap;
  cuis: string[];
  askSeverity?: boolean;
  details?: DetailQuestion[];
}

/** What was answered about a symptom. The lists hold concepts, and are there only when they were asked for. */
export interface SymptomInfo {
  /** 1 very low to 5 very high */
  severity?: number;
  /** 1 less than a day to 5 more than a year */
  period: number;
  locations?: string[];
  preceded?: string[];
  after?: string[];
  progress?: string[];
  spread?: string[];
  worsening?: string[];
  relieving?: string[];
}

/** One answered round. */
export interface BotRequestStep {
  positive: ({ cui: string } & SymptomInfo)[];
  negative: { cui: string }[];
}

export interface SummaryQuestion {
  question: LanguageMap;
  /** of the answers 1 to 5 */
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

/** The next request holds all of it but `response`: the service keeps nothing itself. */
export interface BotResponse {
  error?: unknown;
  request: {
    initialSymptoms: { name: string; symptoms: BotConcept[] }[];
    steps: BotRequestStep[];
    [field: string]: unknown;
  };
  response?: {
    /** `nextStep`: how many rounds follow this one */
    nextQuery?: { suggestions: BotSuggestion[]; nextStep?: number };
    conditions?: BotConditions;
    summaryQuestions?: SummaryQuestions;
  };
  [field: string]: unknown;
}

/** One laboratory test; its only entry in `tests` says what is measured, and which results it can have. */
export interface CommonLabTest {
  name: LanguageMap;
  tests: { loinc: string; options: number[] }[];
}

/** What people add most often. */
export interface CommonLabTests {
  options: { optionId: number; name: LanguageMap }[];
  tests: CommonLabTest[];
  /** tests of the panels */
  panelTests: CommonLabTest[];
  /** `tests`: international codes */
  panels: { name: LanguageMap; tests: string[] }[];
}
