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

/** 1 the list, 2 the start, 3 a condition */
type ViewType = 1 | 2 | 3;

const firstViews: Record<string, ViewType | undefined> = {
  [conditionListView.elementId]: 1,
  [conditionStartView.elementId]: 2,
  [conditionView.elementId]: 3,
};

/** The section "conditions": what the patient suffers from, and how it goes. */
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
      // It is about a condition of the person before.
      services.viewService.closeView(conditionView);
      if (services.moduleService.currentModule === this) services.moduleService.navigateToDefaultView();
    });
  }

  /** what the section shows of the person shown; nothing before its first view */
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

  /** "Press to load more" of the past ones. */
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

  /** The first active condition; without one the patient is asked how they feel. */
  async prepareDefaultView(done: () => void): Promise<void> {
    const { conditionRecords, navigation, sectionService, user } = this.services;
    const { active, past } = conditionRecords;
    const { currentSection } = sectionService;
    const readPast = past.all.refresh();
    await navigation.guardSlowOpening(Promise.all([active.refresh(), user.isShare && readPast]));
    // Who has gone on isn't taken back.
    if (sectionService.currentSection !== currentSection) return done();
    const first = active.items[0];
    const hasToRead = user.isShare && (first || past.all.isUnread || past.all.items.length);
    const isListBest = hasToRead || (active.isUnread && !first);
    if (this.viewType === 1 || isListBest) this.loadConditionList();
    else if (first) this.#showEntityAgain() || this.navigateToEntity(this.currentEntity ?? first);
    else if (this.viewType === 3) this.loadConditionList();
    else this.showStart();
    done();
  }

  /** Who comes back to the section finds the condition as they left it. */
  #showEntityAgain(): boolean {
    const isLeft = this.viewType === 3 && this.currentEntity !== undefined;
    return isLeft && this.services.viewService.tryNavigateToView(conditionView, true);
  }

  /** "Back" leads from one first view to another, and the tab shows that one from then on. */
  onNavigateBack({ newView }: BackStep): void {
    this.viewType = firstViews[newView] ?? this.viewType;
  }

  refresh(): void {
    const { active, past } = this.services.conditionRecords;
    void active.refresh();
    void past.all.refresh();
  }

  /** What couldn't be read before is asked for again. */
  showList(): void {
    this.refresh();
    this.loadConditionList();
  }

  loadConditionList(): void {
    const { navigation, viewService } = this.services;
    this.viewType = 1;
    viewService.bindView(conditionListView, this.#list, ({ elementId }) => navigation.navigateWithReplace(elementId));
  }

  /** "How do you feel?" */
  showStart(): void {
    const { navigation, viewService } = this.services;
    this.viewType = 2;
    const start = new ConditionStartViewModel(this.services, this);
    viewService.bindView(conditionStartView, start, ({ elementId }) => navigation.navigateWithReplace(elementId));
  }

  /** Its screen shows this condition from now on, wherever the user is. */
  showEntity(condition: Condition): void {
    this.viewType = 3;
    this.currentEntity = condition;
    this.services.viewService.bindView(conditionView, new ConditionViewModel(this.services, this, condition));
  }

  navigateToEntity(condition: Condition): void {
    const { navigation, user, viewService } = this.services;
    this.showEntity(condition);
    // Who reads a share goes back to its list.
    if (user.isShare) navigation.navigate(conditionView.elementId);
    else navigation.navigateWithReplace(conditionView.elementId);
    // Whoever has said what hurts isn't asked again on the way back.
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

  /** Of the groups below the name, the one with this place. */
  onItemTypeSelected({ index }: { index: number }): void {
    if (this.#screen) this.#screen.group = conditionGroups[index]!;
  }

  showHideCompleted(): void {
    this.#screen?.symptoms.showHideCompleted();
  }

  /** Asks what to check. */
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
    // Unless somebody else is shown by now, one sees where it went.
    if (conditionRecords.find(condition._id)) {
      this.currentEntity = undefined;
      this.#list.isPastWanted = true;
      this.loadConditionList();
      viewService.closeView(conditionView);
    }
    if (await saving) this.onEntityCompleted(condition);
  }

  /** The menu of the condition's own screen. */
  async deleteClientEntity(): Promise<void> {
    const { currentEntity: condition } = this;
    const question = texts.permanentDelete.condition + texts.deletedWithCondition;
    if (!condition || !(await this.services.dialogs.showConfirm(question))) return;
    await this.deleteEntity(condition);
  }

  /** Without a question: whoever asks for it has seen what it deletes. */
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

  /** The menu that a long press on its row opens. */
  editListEntity(): void {
    this.navigateToEntity(this.currentEntityOptions!.dataItem as Condition);
  }

  deleteListEntity(): void {
    void this.deleteEntity(this.currentEntityOptions!.dataItem as Condition);
  }

  /** The notes have the menu of the symptoms. */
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

  /** The search for a name is on the screen already. */
  addNewEntity(): void {
    this.creatorService.start();
  }

  addSymptom(): void {
    if (this.currentEntity) this.creatorService.startSymptom(this.currentEntity);
  }

  /** Answers nothing when it couldn't be stored. `seen`: see the records. */
  async createEntity(condition: NewCondition, seen?: readonly Condition[]): Promise<Condition | undefined> {
    const { conditionRecords, dialogs, loadingTool } = this.services;
    if (dialogs.checkForOffline()) return;
    const sending = loadingTool.guardSlowSave(conditionRecords.create(condition, seen));
    const creating = takeEarlierTry(sending, this.services);
    return (await this.saves(creating)) ? creating : undefined;
  }

  /** Closes the steps of the creation and shows what they made. */
  async createCondition(condition: Condition): Promise<void> {
    const { navigation } = this.services;
    await navigation.goBackAndWait(4);
    this.navigateToEntity(condition);
  }

  /** Opens the symptom's own screen. */
  prepareChildEntity(symptom: Symptom): void {
    const { currentEntity: condition } = this;
    if (!condition) return;
    this.currentChildEntity = symptom;
    const screen = new SymptomEditViewModel(this.services, this, condition, symptom);
    this.services.viewService.navigateToView(SymptomEditViews.edit, screen);
  }

  /** "Occurring again" of the symptom's own screen, which then shows the new one. */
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

  /** What can be read about the condition shown. */
  getConditionInfo(matches: ConditionInfo[]): void {
    const { currentEntity: condition } = this;
    if (!condition) return;
    if (matches.length > 1) this.conditionInfo.showList(matches, condition.name, condition.isActive);
    else if (matches[0]) this.conditionInfo.showInfo(matches[0]);
  }

  /** The condition gets the name of what the patient has read about. */
  async selectConditionInfo(name: string): Promise<void> {
    const { conditionRecords, navigation } = this.services;
    const { currentEntity: condition } = this;
    await navigation.goBackAndWait(2);
    if (condition) await this.#rename(condition, name, () => conditionRecords.rename(condition._id, name));
  }

  /** A past condition is back: a new one begins, with the symptoms it had. */
  async recreateCondition(): Promise<void> {
    const { currentEntity: past } = this;
    if (!past || this.services.dialogs.checkForOffline()) return;
    const date = await this.showMarkReoccurConfirm('condition', past.name);
    if (!date) return;
    const symptoms = shownChildren(past.symptoms).map(({ name }) => ({ name }));
    const body = { name: past.name, startDate: date.toISOString(), severity: 3, notes: [], treatments: [] } as const;
    await this.confirmChildEntityComplete(async () => {
      const condition = await this.createEntity({ ...body, notes: [], treatments: [], symptoms });
      // Who has gone on meanwhile isn't taken back.
      if (condition && this.currentEntity?._id === past._id) this.navigateToEntity(condition);
    });
  }

  async openReminders(): Promise<void> {
    await this.services.moduleService.getModuleByName('reminders')?.showReminders();
  }

  /** How the condition shown went, in charts. */
  async insightReportClick(): Promise<void> {
    const { moduleService, navigation } = this.services;
    const { currentEntity: condition } = this;
    await navigation.delayHandler();
    if (condition) moduleService.getModuleByName('reports')!.showConditionInsights(condition._id, false);
  }

  /** What happened to the condition shown, day by day. */
  async historyReportClick(): Promise<void> {
    const { moduleService, navigation } = this.services;
    const { currentEntity: condition } = this;
    await navigation.delayHandler();
    if (condition) moduleService.getModuleByName('reports')!.showHistoryReport(condition);
  }

  /** Specialists answer cases only in some countries. */
  get canAsk(): boolean {
    return takesCases(readDirectory(this.services)?.countryCode);
  }

  /** Whoever doesn't know what it is asks the symptom checker. */
  checkThroughAI(): void {
    this.services.moduleService.getModuleByName('messages')?.navigateToBot(this.currentEntity);
  }

  async goToAsk(): Promise<void> {
    const { moduleService, navigation } = this.services;
    await navigation.delayHandler();
    await moduleService.getModuleByName('messages')?.askDoctorFromCondition();
  }

  // For editions: what they do at these points.

  onEntityCompleted(_condition: Condition): void {}
  onEntityDeleted(_condition: Condition): void {}
  onEntityDeleteFailed(): void {}
  onLoadMoreAfterDelete(): void {}

  /** The screen of what was deleted closes. */
  onEntityDeleting({ isActive }: Condition): void {
    const { conditionRecords, viewService } = this.services;
    const { active, past } = conditionRecords;
    const isListed = past.found || active.items.length + past.all.items.length > 0;
    const wasLast = this.viewType === 3 && isActive && !active.items.length;
    if (wasLast || !isListed) this.showStart();
    else if (this.viewType !== 1) this.loadConditionList();
    // "Back" shows neither what is gone nor a list of nothing.
    if (!this.currentEntity) viewService.closeView(conditionView);
    if (!isListed) viewService.closeView(conditionListView);
  }

  /** A change of letter case is one, too. */
  async #rename(target: { name: string }, name: string, rename: () => Promise<unknown>): Promise<void> {
    if (name !== target.name && !this.services.dialogs.checkForOffline()) await this.saves(rename());
  }
}
