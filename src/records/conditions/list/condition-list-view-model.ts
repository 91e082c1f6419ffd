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

/** List of all conditions of the person shown: active ones, and past ones with a search. */
export class ConditionListViewModel extends ViewModel {
  /** text in the search field for past conditions */
  filter = '';
  /** Whether the patient wants the list of past conditions to be open. Undefined as long as the patient hasn't chosen:
   *  the list is then open only if there are no active conditions. When the patient ends a condition, this becomes
   *  true, so that the condition can be seen in its new place. */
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

  /** Returns the text by which the list of past conditions is filtered now. Empty if there is no search. */
  get searched(): string {
    return this.#records.past.text;
  }

  get hasPast(): boolean {
    const { hasMore, items } = this.#records.past.all;
    return Boolean(this.searched) || hasMore || items.length > 0;
  }

  /** Returns whether the list of past conditions is open. By default, it is open only if no condition is active. */
  get isPastOpen(): boolean {
    return this.isPastWanted ?? !this.active.length;
  }

  togglePast(): void {
    this.isPastWanted = !this.isPastOpen;
  }

  /** Returns an error text if there are no active conditions to show because they couldn't be read. Otherwise returns
   *  an empty string. */
  get problem(): string {
    return this.active.length ? '' : this.#records.active.problem;
  }

  /** Returns an error text if past conditions couldn't be read. Returns an empty string if `problem` has a text
   *  already, so that the same error isn't shown twice. */
  get pastProblem(): string {
    const { isIncomplete, problem } = this.#records.past.all;
    return isIncomplete && !this.problem ? problem : '';
  }

  /** Returns whether the person has no conditions at all. False until both lists were read. */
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

  /** Returns whether the search for past conditions is offered. It isn't needed if all of them fit on one page. */
  get canSearch(): boolean {
    return Boolean(this.searched) || this.#records.past.all.hasMore || this.#records.past.all.items.length > PAST_PAGE;
  }

  nameOf({ name }: Condition): string {
    return name || texts.unknownCondition;
  }

  datesOf(condition: Condition): string {
    return periodText(parseDate(condition.dateCreated), condition.isActive ? undefined : endOf(condition));
  }

  /** number of doses that are due today or were missed */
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

  /** Searches past conditions. Called when the patient submits the text or leaves the field, but not while they are
   *  typing. */
  async search(): Promise<void> {
    const { past } = this.#records;
    const text = this.filter.trim();
    // When a search fails, its error message takes the focus out of the field. Leaving the field must not start another
    // search then.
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
