import type { Services } from '../../shell/services';
import { unsentDoses } from '../../shell/storage/keys';
import type { StoredValue } from '../../shell/storage/stored-value';
import type { GivenAnswers } from './doses';

/** Answers to doses of one item. */
export interface UnsentAnswer extends GivenAnswers {
  id: string;
  /** whose medicine it is */
  person: string;
  conditionId: string;
  treatmentId: string;
  itemId: string;
  /** when it left the device last, perhaps from a page that is gone */
  sent?: number;
}

/** What the patient took stays known to the device until the service has it: the page may be closed within a moment. Each
 *  answer has a place of its own: in one list, windows that write at the same time would lose one of theirs. */
export class UnsentAnswers {
  constructor(private readonly services: Pick<Services, 'storageService'>) {}

  get all(): UnsentAnswer[] {
    const { storageService } = this.services;
    return storageService.ownParts(unsentDoses).flatMap((id) => this.#stored(id).read() ?? []);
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

  #stored(id: string) {
    return this.services.storageService.own(unsentDoses, id) as StoredValue<UnsentAnswer>;
  }
}
