import { texts } from '../../localization';

/** Chooses the wording of questions: "you" for the user, "she" or "he" for another person. */
export class QuestionService {
  /** 1: the user answers for themselves, 2: for another person. */
  inquirer = 1;
  female = false;
  /** Name of the user; empty if the questions are about another person. */
  name = '';

  get isMyself(): boolean {
    return this.inquirer === 1;
  }

  get gender(): 'M' | 'F' {
    return this.female ? 'F' : 'M';
  }

  /** `id`: 1 for male, 2 for female. */
  setGender(id: number): void {
    this.female = id === 2;
  }

  get guestAgeQuestion(): string {
    return this.#choose(texts.whenBorn, texts.whenSheBorn, texts.whenHeBorn);
  }

  get symptomQuestion(): string {
    return this.#choose(texts.whatSymptom, texts.whatSymptomHer, texts.whatSymptomHim);
  }

  get doYouSymptomsQuestion(): string {
    return this.#choose(texts.doYouSymptoms, texts.doYouSymptomsHer, texts.doYouSymptomsHim);
  }

  get sinceWhenQuestion(): string {
    return this.#choose(texts.sinceWhen, texts.sinceWhenHer, texts.sinceWhenHim);
  }

  #choose(mine: string, hers: string, his: string): string {
    if (this.isMyself) return mine;
    return this.female ? hers : his;
  }
}
