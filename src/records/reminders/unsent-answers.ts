import type { IsoDate } from '../../shell/requests/wire-types';
import type { Services } from '../../shell/services';
import { ownedKeys } from '../../shell/storage/keys';
import type { StoredValue } from '../../shell/storage/stored-value';
import { type Answer, type Dose, isAnswerTo } from './doses';

/** Answers to doses of one item. */
export interface UnsentAnswer {
  id: string;
  /** whose medicine it is */
  person: string;
  conditionId: string;
  treatmentId: string;
  itemId: string;
  answers: Answer[];
  /** when they were given, by the service's clock */
  date: IsoDate;
}

/** What the patient took stays known to the device until the service has it: the page may be closed within a moment. Other
 *  windows have theirs in the same place. */
export class UnsentAnswers {
  constructor(private readonly services: Pick<Services, 'storageService'>) {}

  get all(): UnsentAnswer[] {
    return (this.#stored.read() as UnsentAnswer[] | undefined) ?? [];
  }

  add(answer: UnsentAnswer): void {
    this.#stored.write([...this.all, answer]);
  }

  has(answer: UnsentAnswer): boolean {
    return this.all.some(({ id }) => id === answer.id);
  }

  remove(answer: UnsentAnswer): void {
    const others = this.all.filter(({ id }) => id !== answer.id);
    if (others.length) this.#stored.write(others);
    else this.#stored.remove();
  }

  /** Those that nobody has answered here either. */
  without(doses: Dose[]): Dose[] {
    const answered = this.all;
    if (!answered.length) return doses;
    return doses.filter(
      (dose) => !answered.some(({ answers, itemId }) => itemId === dose.item._id && answers.some(isAnswerTo(dose))),
    );
  }

  get #stored(): StoredValue<object[]> {
    return this.services.storageService.own(ownedKeys.unsentDoses);
  }
}
