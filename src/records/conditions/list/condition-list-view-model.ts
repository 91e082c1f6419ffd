import { parseDate, texts } from '../../../localization';
import type { Services } from '../../../shell/services';
import { ViewModel } from '../../../toolkit';
import { periodText } from '../../core/date-texts';
import { PAGE } from '../../core/past-records';
import { endOf } from '../../core/shown-children';
import type { Condition } from '../../model/condition';
import type { ConditionModule } from '../condition-module';

type Needs = Pick<Services, 'conditionRecords' | 'dialogs' | 'moduleService' | 'reminderService' | 'user'>;

/** All conditions of the person shown: those that last, and the past ones, which can be searched. */
export class ConditionListViewModel extends ViewModel {
  /** the text in the search of past conditions */
  filter = '';
  isPastOpen = false;
  isLoading = false;

  constructor(
    private readonly services: Needs,
    private readonly module: ConditionModule,
  ) {
    super();
  }

  get active(): readonly Condition[] {
    return this.#records.active.items;
  }

  get past(): readonly Condition[] {
    return this.#records.past.shown.items;
  }

  get hasMorePast(): boolean {
    return this.#records.past.shown.hasMore;
  }

  /** What was searched for, while the list shows only that. */
  get searched(): string {
    return this.#records.past.text;
  }

  get hasPast(): boolean {
    return Boolean(this.searched) || this.#records.past.all.items.length > 0;
  }

  get isUnread(): boolean {
    return this.#records.active.isUnread && !this.active.length;
  }

  get canAdd(): boolean {
    return this.services.user.canWrite;
  }

  get canDeleteActive(): boolean {
    return this.module.canDelete;
  }

  /** Five are seen at a glance. */
  get canSearch(): boolean {
    return Boolean(this.searched) || this.#records.past.all.hasMore || this.#records.past.all.items.length > PAGE;
  }

  nameOf({ name }: Condition): string {
    return name || texts.unknownCondition;
  }

  datesOf(condition: Condition): string {
    return periodText(parseDate(condition.dateCreated), condition.isActive ? undefined : endOf(condition));
  }

  /** how much is due */
  get remindersCount(): number {
    return this.services.reminderService.count;
  }

  showReminders(): void {
    void this.module.openReminders();
  }

  open(condition: Condition): void {
    this.module.navigateToEntity(condition);
  }

  delete(condition: Condition): void {
    void this.module.deleteEntity(condition);
  }

  add(): void {
    this.services.moduleService.addNewEntity();
  }

  retry(): void {
    this.module.refresh();
  }

  async showMore(): Promise<boolean> {
    try {
      await this.#records.past.shown.readMore();
      return true;
    } catch (error) {
      void this.services.dialogs.showMessage(error);
      return false;
    }
  }

  /** Typing alone sends nothing: the service looks once the patient is done. */
  async search(): Promise<void> {
    const { past } = this.#records;
    const text = this.filter.trim();
    if (text.toLowerCase() === past.text.toLowerCase()) return;
    const isOffline = text !== '' && this.services.dialogs.checkForOffline();
    if (isOffline) {
      this.filter = past.text;
      return;
    }
    this.isLoading = true;
    const isFound = await past.search(text);
    this.isLoading = false;
    if (isFound) return;
    await this.services.dialogs.showMessage(texts.offlineModeMessage);
    past.clear();
    this.filter = '';
  }

  get #records(): Services['conditionRecords'] {
    return this.services.conditionRecords;
  }
}
