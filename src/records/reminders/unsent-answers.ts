import type { Services } from '../../shell/services';
import { unsentDoses } from '../../shell/storage/keys';
import type { StoredValue } from '../../shell/storage/stored-value';
import type { GivenAnswers } from './doses';

/** The patient's answers to whether they took the doses of one medicine (an item of a treatment). The service may not
 *  have received these answers yet. */
export interface UnsentAnswer extends GivenAnswers {
  id: string;
  /** id of the person whose medicine it is */
  person: string;
  conditionId: string;
  treatmentId: string;
  itemId: string;
  /** Time of the last attempt to send the answer. It is stored, because this attempt can still reach the service after
   *  the page was closed. So the next answer about the same medicine waits for a while: otherwise the older one could
   *  arrive later and overwrite it. */
  sent?: number;
}

/** Keeps answers about doses in the browser's storage until the service has them. */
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

  /** One storage key for each answer: with a common key, one window could overwrite the answers of another. */
  #stored(id: string) {
    return this.services.storageService.own(unsentDoses, id) as StoredValue<UnsentAnswer>;
  }
}
