import { serviceNow } from '../../shell/requests/service-clock';
import type { Services } from '../../shell/services';
import { ownedKeys } from '../../shell/storage/keys';
import type { StoredValue } from '../../shell/storage/stored-value';
import { RawService } from '../../toolkit';
import type { AnsweredQuestion } from './questions/answered-question';

/** What is kept of a form until it has arrived. */
export interface FormProgress {
  personalData?: Record<string, string>;
  answeredQuestions?: AnsweredQuestion[];
  /** answers that were taken back, or aren't confirmed yet: each is there again with its question */
  begunQuestions?: AnsweredQuestion[];
  finish?: FormFinish;
}

/** When a form was finished, and the id of the record that it becomes: the same at each try to send it. */
export interface FormFinish {
  id: string;
  /** milliseconds */
  time: number;
}

/** Keeps a half-filled form on the device. Several windows may be at it, so each change begins with what is stored. */
export class MedicalFormSavingService extends RawService {
  readonly #stored: StoredValue<FormProgress>;

  /** `key`: the message that asks for the form, or the part of the app that has it. */
  constructor({ storageService }: Pick<Services, 'storageService'>, key: string) {
    super();
    this.#stored = storageService.own(ownedKeys.medicalForm, key) as StoredValue<FormProgress>;
  }

  getPatientDetails(): Record<string, string> | null {
    return this.read().personalData ?? null;
  }

  savePatientDetails(personalData: Record<string, string>): void {
    this.#change({ personalData });
  }

  getAnsweredQuestions(): AnsweredQuestion[] {
    return this.read().answeredQuestions ?? [];
  }

  saveQuestion(question: AnsweredQuestion): void {
    this.keepQuestions([...this.getAnsweredQuestions(), question]);
  }

  removeLastQuestion(): void {
    this.keepQuestions(this.getAnsweredQuestions().slice(0, -1));
  }

  clearAnsweredQuestions(): void {
    this.#change({ answeredQuestions: [], begunQuestions: [] });
  }

  keepQuestions(answeredQuestions: AnsweredQuestion[]): void {
    this.#change({ answeredQuestions });
  }

  keepBegun(begunQuestions: AnsweredQuestion[]): void {
    this.#change({ begunQuestions });
  }

  getFinish(): FormFinish {
    const { finish = { id: crypto.randomUUID(), time: serviceNow() } } = this.read();
    this.#change({ finish });
    return finish;
  }

  clear(): void {
    this.#stored.remove();
  }

  /** All of it, to put it back when the answers couldn't be kept elsewhere. */
  read(): FormProgress {
    const progress = this.#stored.read();
    return progress && typeof progress === 'object' ? progress : {};
  }

  restore(progress: FormProgress): void {
    this.#stored.write(progress);
  }

  #change(change: FormProgress): void {
    const before = this.read();
    const progress = { ...before, ...change };
    // Other answers make another record.
    if (!change.finish && contentOf(progress) !== contentOf(before)) delete progress.finish;
    this.#stored.write(progress);
  }
}

const contentOf = ({ answeredQuestions = [], finish, personalData }: FormProgress): string | undefined =>
  finish && JSON.stringify([answeredQuestions, personalData]);
