import { texts } from '../../../localization';
import { RequestError } from '../../../shell/requests/request-error';
import type { Services } from '../../../shell/services';
import { ChildList } from '../../core/child-list';
import type { Condition } from '../../model/condition';
import type { Treatment, TreatmentItem } from '../../model/treatment';
import type { TreatmentModule } from '../treatment-module';

/** List of the medicines and other treatments for the condition on the screen. */
export class TreatmentList extends ChildList<TreatmentItem, TreatmentModule> {
  /** Text for the user if the treatment couldn't be read, so that its items are unknown. */
  problem = '';

  constructor(
    protected override readonly services: Pick<Services, 'moduleService' | 'treatmentRecords' | 'user'>,
    module: TreatmentModule,
    condition: () => Condition,
  ) {
    super(services, module, condition);
    void this.read();
  }

  /** Reads the treatment of the condition, because the list of treatments that was loaded at the start may lack it. */
  async read(): Promise<void> {
    this.problem = '';
    try {
      await this.services.treatmentRecords.read(this.condition());
    } catch (error) {
      if (!(error instanceof RequestError)) throw error;
      this.problem = error.message;
    }
  }

  get #treatment(): Treatment | undefined {
    return this.services.treatmentRecords.of(this.condition());
  }

  protected get children(): readonly TreatmentItem[] {
    return this.#treatment?.items ?? [];
  }

  override get isParentActive(): boolean {
    return Boolean(this.#treatment) && super.isParentActive;
  }

  detailsOf(item: TreatmentItem): string {
    return item.isActive ? this.module.getScheduledDatesText(item) : texts.completedForTreatment;
  }

  /** Returns whether the patient should set dates. Without them there are no reminders. */
  lacksDates({ isActive, scheduledTimes }: TreatmentItem): boolean {
    return this.canWrite && isActive && !scheduledTimes?.length;
  }

  add(): void {
    this.module.addTreatmentItem();
  }

  setDates(item: TreatmentItem): void {
    this.module.onChildEntitySpecial(item);
  }
}
