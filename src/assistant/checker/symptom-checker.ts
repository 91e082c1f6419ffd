import type { Condition } from '../../records';
import type { Services } from '../../shell/services';
import { makeChecker } from './make-checker';
import { BotViews } from './views';

declare module '../../shell/services' {
  interface Services {
    symptomChecker: SymptomChecker;
  }
}

/** Opens the symptom checker. Each time, a new interview begins. */
export class SymptomChecker {
  constructor(private readonly services: Services) {}

  /** `condition`: a condition without a name, which the patient wants to check. */
  open(condition?: Condition): void {
    this.services.viewService.navigateToView(BotViews.opening, () => makeChecker(this.services, { condition }));
  }
}
