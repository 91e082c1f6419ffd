import { config } from '../../../config';
import { texts } from '../../../localization';
import type { Services } from '../../../shell/services';
import { ChildList } from '../../core/child-list';
import type { Condition, Symptom } from '../../model/condition';
import type { ConditionModule } from '../condition-module';

/** The symptoms of the condition shown. */
export class SymptomList extends ChildList<Symptom> {
  constructor(
    services: Pick<Services, 'moduleService' | 'user'>,
    protected override readonly module: ConditionModule,
    private readonly condition: () => Condition,
  ) {
    super(services, module);
  }

  protected get children(): readonly Symptom[] {
    return this.condition().symptoms;
  }

  get isParentActive(): boolean {
    return this.condition().isActive;
  }

  get canWrite(): boolean {
    return this.isParentActive && this.services.user.canWrite;
  }

  get canDelete(): boolean {
    return this.canWrite && !config.featuresConfig.disableDeleteData;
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

  open(symptom: Symptom): void {
    this.module.navigateToChildEntity({ dataItem: symptom });
  }

  /** One press ends a symptom, or says that it is back. */
  toggle(symptom: Symptom): void {
    if (symptom.isActive) void this.module.markChildEntityAsComplete(symptom);
    else void this.module.markChildEntityAsReoccurring(symptom);
  }

  delete(symptom: Symptom): void {
    void this.module.deleteChildEntity(symptom);
  }
}
