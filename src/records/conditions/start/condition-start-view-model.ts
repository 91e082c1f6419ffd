import type { Services } from '../../../shell/services';
import { ViewModel } from '../../../toolkit';
import type { ConditionModule } from '../condition-module';

/** "How do you feel?": nothing hurts, or nothing has been written down yet. */
export class ConditionStartViewModel extends ViewModel {
  canAsk: boolean;

  constructor(
    private readonly services: Pick<Services, 'conditionRecords' | 'moduleService' | 'user'>,
    private readonly module: ConditionModule,
  ) {
    super();
    this.canAsk = module.canAsk;
  }

  /** The country may have become known meanwhile. */
  onViewShown(): void {
    this.canAsk = this.module.canAsk;
  }

  /** Past conditions can still be looked at, or why they can't. */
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
