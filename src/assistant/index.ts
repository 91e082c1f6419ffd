export type { AssistantMessage, AssistantMessageFields } from './model/assistant-message';
export type {
  BotConcept,
  BotConditions,
  BotRequestStep,
  BotResponse,
  BotStart,
  BotSuggestion,
  CommonLabTest,
  CommonLabTests,
  DetailQuestion,
  DetailType,
  SummaryQuestions,
} from './model/bot-protocol';
export type { BotDetail, BotLabResult, BotSummary } from './model/bot-summary';
export type { CompletedMedicalForm, FormCustomData } from './model/completed-form';
export type { LanguageMap } from './model/language-map';
export type {
  FormAnswer,
  FormCondition,
  FormOptions,
  FormPatientData,
  FormQuestion,
  MedicalFormDefinition,
} from './model/medical-form';
