import type { IsoDate } from '../../shell/requests/wire-types';
import type { Services } from '../../shell/services';
import { ownedKeys } from '../../shell/storage/keys';
import type { StoredValue } from '../../shell/storage/stored-value';
import { type Answer, type Dose, keyOf } from './doses';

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

/** What the patient took stays known to the device until the service has it: the page may be closed within a moment. Each
 *  answer has a place of its own: in one list, windows that write at the same time would lose one of theirs. */
export class UnsentAnswers {
  constructor(private readonly services: Pick<Services, 'storageService'>) {}

  get all(): UnsentAnswer[] {
    const { storageService } = this.services;
    return storageService.ownParts(ownedKeys.unsentDoses).flatMap((id) => this.#stored(id).read() ?? []);
  }

  add(answer: UnsentAnswer): void {
    this.#stored(answer.id).write(answer);
  }

  has(answer: UnsentAnswer): boolean {
    return this.#stored(answer.id).read() !== undefined;
  }

  remove(answer: UnsentAnswer): void {
    this.#stored(answer.id).remove();
  }

  /** Those that nobody has answered here either. */
  without(doses: Dose[]): Dose[] {
    const answered = new Set(
      this.all.flatMap(({ answers, itemId }) =>
        answers.map(({ count, time }) =>
          keyOf({ date: new Date(time.assignedDate), item: { _id: itemId }, number: count }),
        ),
      ),
    );
    return answered.size ? doses.filter((dose) => !answered.has(keyOf(dose))) : doses;
  }

  #stored(id: string) {
    return this.services.storageService.own(ownedKeys.unsentDoses, id) as StoredValue<UnsentAnswer>;
  }
}
