import type { Services } from '../../../shell/services';
import { ViewModel } from '../../../toolkit';
import type { ConditionModule } from '../condition-module';

/** "How do you feel?": nothing hurts, or nothing has been written down yet. */
export class ConditionStartViewModel extends ViewModel {
  constructor(
    private readonly services: Pick<Services, 'conditionRecords' | 'moduleService' | 'user'>,
    private readonly module: ConditionModule,
  ) {
    super();
  }

  /** Past conditions can still be looked at. */
  get hasList(): boolean {
    const { active, past } = this.services.conditionRecords;
    return active.items.length + past.all.items.length > 0;
  }

  get canAdd(): boolean {
    return this.services.user.canWrite;
  }

  get canAsk(): boolean {
    return this.module.canAsk;
  }

  showList(): void {
    this.module.loadConditionList();
  }

  add(): void {
    this.services.moduleService.addNewEntity();
  }

  ask(): void {
    void this.module.goToAsk();
  }
}
