import type { Services } from '../../../shell/services';
import { ViewModel } from '../../../toolkit';
import type { ConditionModule } from '../condition-module';

/** View that asks how the patient feels. It is shown if the patient has no active conditions. */
export class ConditionStartViewModel extends ViewModel {
  canAsk: boolean;

  constructor(
    private readonly services: Pick<Services, 'conditionRecords' | 'moduleService' | 'user'>,
    private readonly module: ConditionModule,
  ) {
    super();
    this.canAsk = module.canAsk;
  }

  /** Checks again whether the patient can ask a specialist. That depends on the country, which may have been unknown
   *  before. */
  onViewShown(): void {
    this.canAsk = this.module.canAsk;
  }

  /** Returns whether the list of conditions has something to show: conditions, or the reason why past ones couldn't be
   *  read. */
  get hasList(): boolean {
    const { active, past } = this.services.conditionRecords;
    return past.all.isIncomplete || active.items.length + past.all.items.length > 0;
  }

  get canAdd(): boolean {
    return this.services.user.canWrite;
  }

  showList(): void {
    this.module.showList();
  }

  add(): void {
    this.services.moduleService.addNewEntity();
  }

  ask(): void {
    void this.module.goToAsk();
  }
}
