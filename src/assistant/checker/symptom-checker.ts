import type { Condition } from '../../records';
import type { Services } from '../../shell/services';
import { makeChecker } from './make-checker';
import { BotViews } from './views';

declare module '../../shell/services' {
  interface Services {
    symptomChecker: SymptomChecker;
  }
}

/** Opens the symptom checker, each time for a new interview. */
export class SymptomChecker {
  constructor(private readonly services: Services) {}

  /** `condition`: one that nobody has named yet */
  open(condition?: Condition): void {
    this.services.viewService.navigateToView(BotViews.opening, () => makeChecker(this.services, { condition }));
  }
}
