import { texts } from '../../../localization';
import { ChildList } from '../../core/child-list';
import type { Symptom } from '../../model/condition';
import type { ConditionModule } from '../condition-module';

/** The symptoms of the condition shown. */
export class SymptomList extends ChildList<Symptom, ConditionModule> {
  protected get children(): readonly Symptom[] {
    return this.condition().symptoms;
  }

  /** What didn't end by itself has ended with its condition. */
  isLasting({ isActive }: Symptom): boolean {
    return isActive && this.isParentActive;
  }

  detailsOf(symptom: Symptom): string {
    return this.isLasting(symptom) ? texts.severities[symptom.severity]! : texts.completedForSymptom;
  }

  add(): void {
    this.module.addSymptom();
  }
}
