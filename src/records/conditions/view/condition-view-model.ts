import { parseDate, texts } from '../../../localization';
import type { Services } from '../../../shell/services';
import { type SheetAction, ViewModel } from '../../../toolkit';
import { longDate } from '../../core/date-texts';
import type { Condition } from '../../model/condition';
import type { Severity } from '../../model/severity';
import type { ConditionModule } from '../condition-module';
import { SymptomList } from './symptom-list';

/** What the screen shows below the name: one of them at a time. */
export type ConditionGroup = 'symptoms' | 'treatments' | 'notes';

/** One condition: how bad it is, and all that belongs to it. */
export class ConditionViewModel extends ViewModel {
  group: ConditionGroup = 'symptoms';
  readonly symptoms: SymptomList;
  /** what was last known of it: another device may have deleted it */
  #known: Condition;

  constructor(
    private readonly services: Pick<Services, 'conditionRecords' | 'user'>,
    private readonly module: ConditionModule,
    condition: Condition,
  ) {
    super();
    this.#known = condition;
    this.symptoms = new SymptomList(services, module, () => this.condition);
  }

  get condition(): Condition {
    this.#known = this.services.conditionRecords.find(this.#known._id) ?? this.#known;
    return this.#known;
  }

  get name(): string {
    return this.condition.name || texts.unknownCondition;
  }

  get isActive(): boolean {
    return this.condition.isActive;
  }

  get severity(): Severity {
    return this.condition.severity;
  }

  get canWrite(): boolean {
    return this.services.user.canWrite;
  }

  get canAsk(): boolean {
    return this.module.canAsk;
  }

  get startDate(): string {
    return longDate(parseDate(this.condition.dateCreated));
  }

  get endDate(): string {
    return this.isActive ? '' : longDate(parseDate(this.condition.dateUpdated));
  }

  get menu(): SheetAction[] {
    const { module } = this;
    if (!this.canWrite) return [];
    const remove = { text: texts.delete, id: 'deleteCondition', cssClass: 'alert-text' };
    if (!this.isActive) return [{ ...remove, callback: () => void module.deleteClientEntity() }];
    return [
      { text: texts.noLongerObserved, callback: () => void module.markEntityAsComplete() },
      ...(module.canDelete ? [{ ...remove, callback: () => void module.deleteClientEntity() }] : []),
    ];
  }

  setSeverity(severity: Severity): void {
    void this.module.changeEntitySeverity(severity);
  }

  showList(): void {
    this.module.loadConditionList();
  }

  ask(): void {
    void this.module.goToAsk();
  }
}
