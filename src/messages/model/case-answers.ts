/** Answers about the person whom a new case is about. */
export interface CaseAnswers {
  askForMyself?: boolean;
  sex?: number;
  birthYear?: number;
}
