import { watch } from 'vue';
import { format, parseDate, texts } from '../../../localization';
import { leaveGoneRecord } from '../../../shell/navigation/leave-gone-record';
import type { Services } from '../../../shell/services';
import { type SheetAction, ViewModel } from '../../../toolkit';
import type { Condition } from '../../model/condition';
import type { Severity } from '../../model/severity';
import { TreatmentList } from '../../treatments/list/treatment-list';
import type { TreatmentModule } from '../../treatments/treatment-module';
import type { ConditionModule } from '../condition-module';
import type { ConditionInfo } from '../info/condition-info-service';
import { NoteList } from '../notes/note-list';
import { SymptomList } from './symptom-list';

/** Lists in the view of a condition. One of them is shown at a time. */
export const conditionGroups = ['symptoms', 'treatments', 'notes'] as const;
export type ConditionGroup = (typeof conditionGroups)[number];

/** View of one condition, with its symptoms, treatments and notes. */
export class ConditionViewModel extends ViewModel {
  group: ConditionGroup = 'symptoms';
  readonly symptoms: SymptomList;
  readonly treatments: TreatmentList;
  readonly notes: NoteList;
  /** illnesses in the service's catalogue that match the condition's name */
  conditionInfos: ConditionInfo[] = [];
  /** whether specialists can be asked in the patient's country; false while the country is unknown */
  canAsk: boolean;
  /** Last known condition. It stays visible if another device deletes it. */
  #known: Condition;

  constructor(
    private readonly services: Pick<
      Services,
      'conditionRecords' | 'dialogs' | 'moduleService' | 'treatmentRecords' | 'reminderService' | 'user' | 'viewService'
    >,
    private readonly module: ConditionModule,
    condition: Condition,
  ) {
    super();
    this.#known = condition;
    this.canAsk = module.canAsk;
    this.symptoms = new SymptomList(services, module, () => this.condition);
    this.treatments = new TreatmentList(services, this.#treatmentModule, () => this.condition);
    this.notes = new NoteList(services, module, () => this.condition);
    this.track(() => services.conditionRecords.active.bind('read', () => this.onViewShown()));
    this.track(() =>
      watch(
        () => this.condition.name,
        (name) => this.#findInfo(name),
        { immediate: true },
      ),
    );
  }

  onViewShown(): void {
    const { condition, services } = this;
    this.canAsk = this.module.canAsk;
    if (condition.isActive && !services.conditionRecords.find(condition._id))
      leaveGoneRecord(this, () => this.module.onEntityDeleting(condition), services);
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

  get startDate(): Date | null {
    return parseDate(this.condition.dateCreated);
  }

  get endDate(): Date | null {
    return parseDate(this.condition.dateUpdated);
  }

  get menu(): SheetAction[] {
    const { module } = this;
    if (!this.canWrite) return [];
    const remove = { text: texts.delete, id: 'deleteCondition', cssClass: 'alert-text' };
    if (!this.isActive)
      return [
        { text: texts.occurringAgain, callback: () => void module.recreateCondition() },
        { ...remove, callback: () => void module.deleteClientEntity() },
      ];
    return [
      { text: texts.noLongerObserved, callback: () => void module.markEntityAsComplete() },
      { text: texts.change, callback: () => module.changeEntityName() },
      ...(module.canDelete ? [{ ...remove, callback: () => void module.deleteClientEntity() }] : []),
    ];
  }

  openMenu(press?: Event): void {
    this.module.openConditionMenu(press);
  }

  selectGroup(group: ConditionGroup): void {
    this.module.onItemTypeSelected({ index: conditionGroups.indexOf(group) });
  }

  /** Returns the label of the row that opens medical texts about the condition. Empty if the catalogue has no match, or
   *  can't be read. */
  get infoText(): string {
    const { conditionInfos, name } = this;
    if (conditionInfos.length > 1) return `${format(texts.conditionInfoMatch, conditionInfos.length)} “${name}”`;
    return conditionInfos.length ? texts.showConditionInformation : '';
  }

  showInfo(): void {
    this.module.getConditionInfo(this.conditionInfos);
  }

  setSeverity(severity: Severity): void {
    void this.module.changeEntitySeverity(severity);
  }

  /** number of doses that are due today or were missed */
  get remindersCount(): number {
    return this.services.reminderService.count;
  }

  showReminders(): void {
    void this.module.openReminders();
  }

  showList(): void {
    this.module.showList();
  }

  ask(): void {
    void this.module.goToAsk();
  }

  showInsights(): void {
    void this.module.insightReportClick();
  }

  showHistory(): void {
    void this.module.historyReportClick();
  }

  check(press: Event): void {
    this.module.runCheck(press);
  }

  get checkMenuId(): string {
    return this.condition.name ? 'knownConditionCheckMenu' : 'unknownConditionCheckMenu';
  }

  /** Returns the actions of the menu "Check", such as a check of medicines for interactions. */
  get checks(): SheetAction[] {
    // The symptom checker is only offered for a condition without a name, because it looks for the illness behind the
    // symptoms. A condition with a name has been identified already.
    const isOpen = !this.condition.name && !this.services.user.isShare;
    return [
      ...(isOpen ? [{ text: texts.checkThroughAI, callback: () => this.module.checkThroughAI() }] : []),
      {
        text: texts.checkMedicineInteractions,
        callback: () => void this.#treatmentModule.checkMedicineInteractions(),
      },
    ];
  }

  get #treatmentModule(): TreatmentModule {
    return this.services.moduleService.getModuleByName('treatment')!;
  }

  async #findInfo(name: string): Promise<void> {
    this.conditionInfos = [];
    if (!name) return;
    const found = await this.module.conditionInfo.getMatchingConditions(name);
    // Ignores the result if the condition was renamed during the request.
    if (name === this.condition.name) this.conditionInfos = found;
  }
}
