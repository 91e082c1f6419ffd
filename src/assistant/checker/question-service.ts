import { texts } from '../../localization';

/** Puts questions to the patient, or about somebody else. */
export class QuestionService {
  /** 1 the user, 2 somebody else */
  inquirer = 1;
  female = false;
  /** of the user; nobody else is asked for theirs */
  name = '';

  get isMyself(): boolean {
    return this.inquirer === 1;
  }

  get gender(): 'M' | 'F' {
    return this.female ? 'F' : 'M';
  }

  /** 1 male, 2 female */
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
