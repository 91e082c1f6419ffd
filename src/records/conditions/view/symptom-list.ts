import { texts } from '../../../localization';
import { ChildList } from '../../core/child-list';
import type { Symptom } from '../../model/condition';
import type { ConditionModule } from '../condition-module';

/** List of the symptoms of the condition shown. */
export class SymptomList extends ChildList<Symptom, ConditionModule> {
  protected get children(): readonly Symptom[] {
    return this.condition().symptoms;
  }

  /** Returns whether a symptom is still active. If its condition has ended, the symptom counts as ended as well. */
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
