import { readDirectory, takesCases } from '../../doctors';
import { parseDate, texts } from '../../localization';
import type { SectionModule } from '../../shell/navigation/module-service';
import type { BackStep } from '../../shell/navigation/section-history';
import { takeEarlierTry } from '../../shell/requests/earlier-try';
import type { Services } from '../../shell/services';
import { personShown } from '../../shell/storage/person-shown';
import { overlays } from '../../toolkit';
import { EntityModule } from '../core/entity-module';
import { shownChildren } from '../core/shown-children';
import type { Condition, ConditionNote, Symptom } from '../model/condition';
import type { Severity } from '../model/severity';
import type { NewCondition } from './condition-records';
import { ConditionCreatorService } from './creator/condition-creator-service';
import { ConditionCreatorViews } from './creator/views';
import { type ConditionInfo, ConditionInfoService } from './info/condition-info-service';
import { ConditionListViewModel } from './list/condition-list-view-model';
import { ConditionNoteService } from './notes/condition-note-service';
import { ConditionStartViewModel } from './start/condition-start-view-model';
import { SymptomEditViewModel } from './symptom/symptom-edit-view-model';
import { ConditionViewModel, conditionGroups } from './view/condition-view-model';
import { conditionListView, conditionStartView, conditionView, SymptomEditViews } from './views';

declare module '../../shell/navigation/module-registry' {
  interface SectionModules {
    condition: ConditionModule;
  }
}

/** View with which the section opens: 1 the list of conditions, 2 the question how the patient feels, 3 a single
 *  condition. */
type ViewType = 1 | 2 | 3;

const firstViews: Record<string, ViewType | undefined> = {
  [conditionListView.elementId]: 1,
  [conditionStartView.elementId]: 2,
  [conditionView.elementId]: 3,
};

/** Module of the section "Conditions", with the patient's conditions, symptoms and notes. */
export class ConditionModule extends EntityModule<Condition, Symptom> implements SectionModule {
  readonly features = ['records'];
  readonly entityName = 'condition';
  readonly childEntityName = 'symptom';
  readonly childEntityFriendlyName = 'symptom';
  readonly creatorService: ConditionCreatorService;
  readonly conditionInfo: ConditionInfoService;
  readonly noteService: ConditionNoteService;
  readonly #list: ConditionListViewModel;
  readonly #viewTypes: Record<string, ViewType | undefined> = {};

  constructor(services: Services) {
    super(services);
    this.creatorService = new ConditionCreatorService(services, this);
    this.conditionInfo = new ConditionInfoService(services, this);
    this.noteService = new ConditionNoteService(services, this);
    this.#list = new ConditionListViewModel(services, this);
    services.activeProfileService.bind('personChosen', () => {
      // Closes the view of a single condition, because it belongs to the person who was shown before.
      services.viewService.closeView(conditionView);
      if (services.moduleService.currentModule === this) services.moduleService.navigateToDefaultView();
    });
  }

  /** Kind of view with which the section opens for the person shown. Undefined until the section was opened for this
   *  person. */
  get viewType(): ViewType | undefined {
    return this.#viewTypes[personShown(this.services)];
  }

  set viewType(type: ViewType | undefined) {
    this.#viewTypes[personShown(this.services)] = type;
  }

  protected get active(): Services['conditionRecords']['active'] {
    return this.services.conditionRecords.active;
  }

  protected get children(): Services['conditionRecords']['symptoms'] {
    return this.services.conditionRecords.symptoms;
  }

  /** Loads the next page of past conditions. Resolves with false if that fails. */
  async showMoreOldEntities(_press?: object, done?: () => void): Promise<boolean> {
    const isThere = await this.succeeds(this.services.conditionRecords.past.shown.readMore());
    done?.();
    return isThere;
  }

  get oldEntities(): readonly Condition[] {
    return this.services.conditionRecords.past.shown.items;
  }

  childrenOf(condition: Condition): readonly Symptom[] {
    return condition.symptoms;
  }

  protected find(id: string): Condition | undefined {
    return this.services.conditionRecords.find(id);
  }

  /** Opens the first view of the section: the list of conditions, a single condition, or the question how the patient
   *  feels. */
  async prepareDefaultView(done: () => void): Promise<void> {
    const { conditionRecords, navigation, sectionService, user } = this.services;
    const { active, past } = conditionRecords;
    const { currentSection } = sectionService;
    const readPast = past.all.refresh();
    await navigation.guardSlowOpening(Promise.all([active.refresh(), user.isShare && readPast]));
    // If the user has opened another section meanwhile, that section stays open.
    if (sectionService.currentSection !== currentSection) return done();
    const first = active.items[0];
    // Readers of a shared record begin with the list, unless it is empty.
    const hasToRead = user.isShare && (first || past.all.isUnread || past.all.items.length);
    // If the active conditions couldn't be read, the list shows the error message.
    const isListBest = hasToRead || (active.isUnread && !first);
    if (this.viewType === 1 || isListBest) this.loadConditionList();
    else if (first) this.#showEntityAgain() || this.navigateToEntity(this.currentEntity ?? first);
    else if (this.viewType === 3) this.loadConditionList();
    else this.showStart();
    done();
  }

  /** Shows the condition that was open when the user left the section. Returns false if that isn't possible. */
  #showEntityAgain(): boolean {
    const isLeft = this.viewType === 3 && this.currentEntity !== undefined;
    return isLeft && this.services.viewService.tryNavigateToView(conditionView, true);
  }

  /** Remembers the view to which "Back" has led. The section opens with that view next time. */
  onNavigateBack({ newView }: BackStep): void {
    this.viewType = firstViews[newView] ?? this.viewType;
  }

  refresh(): void {
    const { active, past } = this.services.conditionRecords;
    void active.refresh();
    void past.all.refresh();
  }

  /** Shows the list of conditions. Reads the conditions again, in case an earlier attempt failed. */
  showList(): void {
    this.refresh();
    this.loadConditionList();
  }

  loadConditionList(): void {
    const { navigation, viewService } = this.services;
    this.viewType = 1;
    viewService.bindView(conditionListView, this.#list, ({ elementId }) => navigation.navigateWithReplace(elementId));
  }

  /** Shows the view that asks the patient how they feel. */
  showStart(): void {
    const { navigation, viewService } = this.services;
    this.viewType = 2;
    const start = new ConditionStartViewModel(this.services, this);
    viewService.bindView(conditionStartView, start, ({ elementId }) => navigation.navigateWithReplace(elementId));
  }

  /** Puts a condition into the view for single conditions, without opening that view. */
  showEntity(condition: Condition): void {
    this.viewType = 3;
    this.currentEntity = condition;
    this.services.viewService.bindView(conditionView, new ConditionViewModel(this.services, this, condition));
  }

  navigateToEntity(condition: Condition): void {
    const { navigation, user, viewService } = this.services;
    this.showEntity(condition);
    // Readers of a shared record can go back to the list of conditions. For patients, `navigateWithReplace` removes all
    // other views from the section's history, so the phone's back button closes the application.
    if (user.isShare) navigation.navigate(conditionView.elementId);
    else navigation.navigateWithReplace(conditionView.elementId);
    // Closes the view that asks how the patient feels, so that "Back" doesn't lead there.
    if (condition.isActive) viewService.closeView(conditionStartView);
  }

  get #screen(): ConditionViewModel | undefined {
    return this.services.viewService.getViewModel(conditionView);
  }

  openConditionMenu(press?: Event): void {
    if (this.currentEntity) this.openEntityMenu(this.currentEntity, 'Condition', press?.currentTarget as Element);
  }

  openSymptomMenu(press?: Event): void {
    if (this.currentChildEntity)
      this.openEntityMenu(this.currentChildEntity, 'Symptom', press?.currentTarget as Element);
  }

  /** Shows one of the lists below the condition's name: symptoms, treatments or notes. */
  onItemTypeSelected({ index }: { index: number }): void {
    if (this.#screen) this.#screen.group = conditionGroups[index]!;
  }

  showHideCompleted(): void {
    this.#screen?.symptoms.showHideCompleted();
  }

  /** Opens the menu "Check", for example to check medicines for interactions. */
  runCheck(press?: Event): void {
    overlays.get(this.#screen?.checkMenuId ?? '')?.open(press?.currentTarget as Element);
  }

  async markEntityAsComplete(): Promise<void> {
    const { currentEntity: condition } = this;
    if (!condition || this.services.dialogs.checkForOffline()) return;
    const date = await this.entityDateManager.completeEntity(
      texts.completeText.condition,
      parseDate(condition.dateCreated),
      condition.name,
    );
    if (date) await this.markEntityAsCompleteFinal(condition, date);
  }

  async markEntityAsCompleteFinal(condition: Condition, date: Date): Promise<void> {
    const { conditionRecords, navigation, viewService } = this.services;
    const reading = conditionRecords.past.all.refresh();
    const saving = this.saves(conditionRecords.complete(condition, date));
    await navigation.guardSlowPromise(reading);
    // Shows the list, which contains the condition that has just ended. If another person is shown by now, the
    // condition isn't found, and the open view stays.
    if (conditionRecords.find(condition._id)) {
      this.currentEntity = undefined;
      this.#list.isPastWanted = true;
      this.loadConditionList();
      viewService.closeView(conditionView);
    }
    if (await saving) this.onEntityCompleted(condition);
  }

  /** Deletes the condition whose view is open, after asking the patient. */
  async deleteClientEntity(): Promise<void> {
    const { currentEntity: condition } = this;
    const question = texts.permanentDelete.condition + texts.deletedWithCondition;
    if (!condition || !(await this.services.dialogs.showConfirm(question))) return;
    await this.deleteEntity(condition);
  }

  /** Deletes a condition without asking. The user has been asked before, or has chosen "Delete" on the condition's
   *  row. */
  async deleteEntity(condition: Condition): Promise<boolean> {
    const { conditionRecords, dialogs } = this.services;
    if (dialogs.checkForOffline()) return false;
    const deleting = conditionRecords.remove(condition);
    this.onEntityDeleting(condition);
    if (!(await this.deletes(deleting))) {
      this.onEntityDeleteFailed();
      return false;
    }
    this.onEntityDeleted(condition);
    const { all, found } = conditionRecords.past;
    if (!condition.isActive && !found && !all.items.length && all.hasMore) {
      await this.succeeds(all.readMore());
      this.onLoadMoreAfterDelete();
    }
    return true;
  }

  /** Opens the view of a condition. Called by "Edit" in the menu of its row. */
  editListEntity(): void {
    this.navigateToEntity(this.currentEntityOptions!.dataItem as Condition);
  }

  deleteListEntity(): void {
    void this.deleteEntity(this.currentEntityOptions!.dataItem as Condition);
  }

  /** Opens the view of a note or symptom. Called by "Edit" in the menu of a row. Notes and symptoms share this menu. */
  override editListChildEntity(): void {
    const note = this.#heldNote;
    if (note) this.noteService.editNote(note);
    else super.editListChildEntity();
  }

  override deleteListChildEntity(): void {
    const note = this.#heldNote;
    if (note) void this.deleteNote(note);
    else super.deleteListChildEntity();
  }

  get #heldNote(): ConditionNote | undefined {
    return this.currentEntity?.notes?.find(({ _id }) => _id === this.currentEntityOptions!.dataItem._id);
  }

  async changeEntitySeverity(severity: Severity): Promise<void> {
    const { conditionRecords, dialogs } = this.services;
    const { currentEntity: condition } = this;
    if (!condition || dialogs.checkForOffline()) return;
    await this.saves(conditionRecords.setSeverity(condition._id, severity));
  }

  async recreateChildEntity(symptom: Symptom, date: Date, done?: (symptom: Symptom) => void): Promise<void> {
    const dateCreated = date.toISOString();
    await this.createChildEntity({ name: symptom.name, isActive: true, severity: 3, dateCreated }, done);
  }

  canAddNewEntity(): boolean {
    return this.services.user.canWrite;
  }

  /** Prepares the form for a new condition. Called when its first step, the search for a name, is open already. */
  addNewEntity(): void {
    this.creatorService.start();
  }

  addSymptom(): void {
    if (this.currentEntity) this.creatorService.startSymptom(this.currentEntity);
  }

  /** `seen`: conditions that existed when the patient began to enter this one. If another device has added a condition
   *  with the same name since then, this one isn't saved. */
  async createEntity(condition: NewCondition, seen?: readonly Condition[]): Promise<Condition | undefined> {
    const { conditionRecords, dialogs, loadingTool } = this.services;
    if (dialogs.checkForOffline()) return;
    const sending = loadingTool.guardSlowSave(conditionRecords.create(condition, seen));
    const creating = takeEarlierTry(sending, this.services);
    return (await this.saves(creating)) ? creating : undefined;
  }

  /** Closes the four views in which a new condition was entered, and opens the view of that condition. */
  async createCondition(condition: Condition): Promise<void> {
    const { navigation } = this.services;
    await navigation.goBackAndWait(4);
    this.navigateToEntity(condition);
  }

  /** Opens the view of a symptom. */
  prepareChildEntity(symptom: Symptom): void {
    const { currentEntity: condition } = this;
    if (!condition) return;
    this.currentChildEntity = symptom;
    const screen = new SymptomEditViewModel(this.services, this, condition, symptom);
    this.services.viewService.navigateToView(SymptomEditViews.edit, screen);
  }

  /** Adds the shown symptom again, after asking the patient when it came back. The view of the new symptom then
   *  replaces the view of the old one. */
  async recreateSymptom(): Promise<void> {
    const { navigation, viewService } = this.services;
    const screen = viewService.getCurrentViewModel()!;
    await this.markChildEntityAsReoccurring(undefined, async (symptom) => {
      if (!viewService.leave(screen)) return;
      await navigation.waitForCurrentView();
      this.prepareChildEntity(symptom);
    });
  }

  changeEntityName(): void {
    const { conditionRecords, navigation } = this.services;
    const { currentEntity: condition } = this;
    if (!condition) return;
    this.creatorService.getConditionName(({ name }) => {
      navigation.goBack(1);
      void this.#rename(condition, name, () => conditionRecords.rename(condition._id, name));
    });
    navigation.navigate(ConditionCreatorViews.add.elementId, 'overlay:up');
  }

  changeChildEntityName(): void {
    const { navigation } = this.services;
    const { currentChildEntity: symptom, currentEntity: condition } = this;
    if (!condition || !symptom) return;
    const others = condition.symptoms.filter(({ _id }) => _id !== symptom._id);
    this.creatorService.getSymptomName(({ name }) => {
      navigation.goBack(1);
      const change = { name, dateUpdated: this.services.serviceClock.now().toISOString() };
      void this.#rename(symptom, name, () => this.children.change(condition._id, symptom._id, change, { name }));
    }, others);
  }

  async changeSymptomSeverity(severity: Severity): Promise<void> {
    const { currentChildEntity: symptom, currentEntity: condition } = this;
    if (!condition || !symptom || this.services.dialogs.checkForOffline()) return;
    const change = { severity, dateUpdated: this.services.serviceClock.now().toISOString() };
    await this.saves(this.children.change(condition._id, symptom._id, change));
  }

  addNote(): void {
    this.noteService.addNote();
  }

  createNote(condition: Condition, note: Partial<ConditionNote>, form?: object): Promise<unknown> {
    return this.services.conditionRecords.notes.add(condition._id, note, form);
  }

  editNote(condition: Condition, { _id }: ConditionNote, { text }: Pick<ConditionNote, 'text'>): Promise<void> {
    const dateUpdated = this.services.serviceClock.now().toISOString();
    return this.services.conditionRecords.notes.change(condition._id, _id, { text, dateUpdated }, { text });
  }

  async deleteNote({ _id }: ConditionNote): Promise<void> {
    const { conditionRecords, dialogs } = this.services;
    const { currentEntity: condition } = this;
    if (condition && !dialogs.checkForOffline()) await this.deletes(conditionRecords.notes.remove(condition._id, _id));
  }

  /** Opens medical texts about the condition that is shown. If several illnesses match its name, opens a list of these
   *  illnesses. */
  getConditionInfo(matches: ConditionInfo[]): void {
    const { currentEntity: condition } = this;
    if (!condition) return;
    if (matches.length > 1) this.conditionInfo.showList(matches, condition.name, condition.isActive);
    else if (matches[0]) this.conditionInfo.showInfo(matches[0]);
  }

  /** Gives the condition the name of the illness about which the patient has just read. */
  async selectConditionInfo(name: string): Promise<void> {
    const { conditionRecords, navigation } = this.services;
    const { currentEntity: condition } = this;
    await navigation.goBackAndWait(2);
    if (condition) await this.#rename(condition, name, () => conditionRecords.rename(condition._id, name));
  }

  /** Adds a past condition again with the same symptoms, after asking the patient when it came back. */
  async recreateCondition(): Promise<void> {
    const { currentEntity: past } = this;
    if (!past || this.services.dialogs.checkForOffline()) return;
    const date = await this.showMarkReoccurConfirm('condition', past.name);
    if (!date) return;
    const symptoms = shownChildren(past.symptoms).map(({ name }) => ({ name }));
    const body = { name: past.name, startDate: date.toISOString(), severity: 3, notes: [], treatments: [] } as const;
    await this.confirmChildEntityComplete(async () => {
      const condition = await this.createEntity({ ...body, notes: [], treatments: [], symptoms });
      // Shows the new condition only if the patient hasn't opened another one meanwhile.
      if (condition && this.currentEntity?._id === past._id) this.navigateToEntity(condition);
    });
  }

  async openReminders(): Promise<void> {
    await this.services.moduleService.getModuleByName('reminders')?.showReminders();
  }

  /** Opens the charts about the condition that is shown. */
  async insightReportClick(): Promise<void> {
    const { moduleService, navigation } = this.services;
    const { currentEntity: condition } = this;
    await navigation.delayHandler();
    if (condition) moduleService.getModuleByName('reports')!.showConditionInsights(condition._id, false);
  }

  /** Opens the history of the condition that is shown. */
  async historyReportClick(): Promise<void> {
    const { moduleService, navigation } = this.services;
    const { currentEntity: condition } = this;
    await navigation.delayHandler();
    if (condition) moduleService.getModuleByName('reports')!.showHistoryReport(condition);
  }

  /** Returns whether the patient can ask a specialist. That is possible only in some countries. */
  get canAsk(): boolean {
    return takesCases(readDirectory(this.services)?.countryCode);
  }

  /** Opens the symptom checker, for a condition whose name the patient doesn't know. */
  checkThroughAI(): void {
    this.services.moduleService.getModuleByName('messages')?.navigateToBot(this.currentEntity);
  }

  async goToAsk(): Promise<void> {
    const { moduleService, navigation } = this.services;
    await navigation.delayHandler();
    await moduleService.getModuleByName('messages')?.askDoctorFromCondition();
  }

  // Hooks for a clinic's scripts. The first four do nothing until a script replaces them.

  onEntityCompleted(_condition: Condition): void {}
  onEntityDeleted(_condition: Condition): void {}
  onEntityDeleteFailed(): void {}
  onLoadMoreAfterDelete(): void {}

  /** Leaves the view of a condition that is being deleted. */
  onEntityDeleting({ isActive }: Condition): void {
    const { conditionRecords, viewService } = this.services;
    const { active, past } = conditionRecords;
    const isListed = past.found || active.items.length + past.all.items.length > 0;
    const wasLast = this.viewType === 3 && isActive && !active.items.length;
    if (wasLast || !isListed) this.showStart();
    else if (this.viewType !== 1) this.loadConditionList();
    // Closes views that aren't needed any more, because "Back" must lead neither to a deleted condition nor to an empty
    // list.
    if (!this.currentEntity) viewService.closeView(conditionView);
    if (!isListed) viewService.closeView(conditionListView);
  }

  /** Saves the new name of a condition or symptom, unless it is the same as the old one. "flu" and "Flu" are different
   *  names. */
  async #rename(target: { name: string }, name: string, rename: () => Promise<unknown>): Promise<void> {
    if (name !== target.name && !this.services.dialogs.checkForOffline()) await this.saves(rename());
  }
}
