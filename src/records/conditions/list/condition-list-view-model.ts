import { parseDate, texts } from '../../../localization';
import type { Services } from '../../../shell/services';
import { PAST_PAGE } from '../../../shell/storage/preloaded-lists';
import { ViewModel } from '../../../toolkit';
import { periodText } from '../../core/date-texts';
import { endOf } from '../../core/shown-children';
import type { Condition } from '../../model/condition';
import type { ConditionModule } from '../condition-module';

type Needs = Pick<
  Services,
  'conditionRecords' | 'dialogs' | 'moduleService' | 'navigation' | 'reminderService' | 'user'
>;

/** All conditions of the person shown: those that last, and the past ones, which can be searched. */
export class ConditionListViewModel extends ViewModel {
  /** the text in the search of past conditions */
  filter = '';
  /** what the patient has chosen, if anything */
  isPastWanted?: boolean = undefined;
  #isSearching = false;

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
    const { hasMore, items } = this.#records.past.all;
    return Boolean(this.searched) || hasMore || items.length > 0;
  }

  /** They are out of the way at first, unless there is nothing else to see. */
  get isPastOpen(): boolean {
    return this.isPastWanted ?? !this.active.length;
  }

  togglePast(): void {
    this.isPastWanted = !this.isPastOpen;
  }

  /** why there is nothing to see */
  get problem(): string {
    return this.active.length ? '' : this.#records.active.problem;
  }

  /** why past conditions are missing; both lists may have failed for one reason */
  get pastProblem(): string {
    const { isIncomplete, problem } = this.#records.past.all;
    return isIncomplete && !this.problem ? problem : '';
  }

  /** Nothing was written down yet, or another device has deleted the last one. */
  get isEmpty(): boolean {
    const { active, past } = this.#records;
    const isRead = active.isRead && past.all.isRead && !this.problem && !this.pastProblem;
    return isRead && !this.active.length && !this.hasPast;
  }

  get canAdd(): boolean {
    return this.services.user.canWrite;
  }

  get canDeleteActive(): boolean {
    return this.module.canDelete;
  }

  /** Five are seen at a glance. */
  get canSearch(): boolean {
    return Boolean(this.searched) || this.#records.past.all.hasMore || this.#records.past.all.items.length > PAST_PAGE;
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

  hold(condition: Condition): void {
    this.module.currentEntityOptions = { dataItem: condition };
    this.services.moduleService.prepareActionSheet('condition');
  }

  editHeld(): void {
    this.module.editListEntity();
  }

  deleteHeld(): void {
    this.module.deleteListEntity();
  }

  add(): void {
    this.services.moduleService.addNewEntity();
  }

  retry(): void {
    this.module.refresh();
  }

  showMore(): Promise<boolean> {
    return this.module.showMoreOldEntities();
  }

  /** Typing alone sends nothing: the service looks once the patient is done. */
  async search(): Promise<void> {
    const { past } = this.#records;
    const text = this.filter.trim();
    // The message of a search takes the focus out of the field, which would begin another one.
    if (this.#isSearching || text.toLowerCase() === past.text.toLowerCase()) return;
    if (text && this.services.dialogs.checkForOffline()) {
      this.filter = past.text;
      return;
    }
    this.#isSearching = true;
    await this.#search(text);
    this.#isSearching = false;
  }

  async #search(text: string): Promise<void> {
    const { dialogs, navigation } = this.services;
    const { past } = this.#records;
    const searching = past.search(text);
    await navigation.guardSlowPromise(searching);
    const problem = await searching;
    if (!problem) return;
    await dialogs.showMessage(problem);
    past.clear();
    this.filter = '';
  }

  get #records(): Services['conditionRecords'] {
    return this.services.conditionRecords;
  }
}
