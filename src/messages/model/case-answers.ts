/** What the patient answers about whom a case is for. */
export interface CaseAnswers {
  askForMyself?: boolean;
  sex?: number;
  birthYear?: number;
}
