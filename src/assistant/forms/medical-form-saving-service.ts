import { serviceNow } from '../../shell/requests/service-clock';
import type { Services } from '../../shell/services';
import { ownedKeys } from '../../shell/storage/keys';
import type { StoredValue } from '../../shell/storage/stored-value';
import { RawService } from '../../toolkit';
import type { AnsweredQuestion } from './questions/answered-question';

/** State of a form that hasn't been sent yet, as the device stores it. */
export interface FormProgress {
  personalData?: Record<string, string>;
  answeredQuestions?: AnsweredQuestion[];
  /** Answers that were taken back or aren't confirmed yet. Each is filled in again when its question is asked. */
  begunQuestions?: AnsweredQuestion[];
  finish?: FormFinish;
}

/** Time at which a form was finished, and the id of the completed form. Each attempt to send the form uses the same id
 *  (idempotency). */
export interface FormFinish {
  id: string;
  /** Milliseconds since 1970. */
  time: number;
}

/** Stores the state of a form on the device. Several windows may change it, so each change starts from what is
 *  stored. */
export class MedicalFormSavingService extends RawService {
  readonly #stored: StoredValue<FormProgress>;

  /** `key` is the id of the message that asks for the form, or of the component of a care protocol that contains the
   *  form. */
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

  /** Returns all that the device has stored for the form. After `clear`, `restore` can store it again. */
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
    // `finish` holds the id with which the answers are sent. If the service has already received answers with this id,
    // the application doesn't send them again. So the id is deleted when the answers change, and the changed answers
    // are sent with a new one.
    if (!change.finish && contentOf(progress) !== contentOf(before)) delete progress.finish;
    this.#stored.write(progress);
  }
}

const contentOf = ({ answeredQuestions = [], finish, personalData }: FormProgress): string | undefined =>
  finish && JSON.stringify([answeredQuestions, personalData]);
