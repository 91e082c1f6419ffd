import { config } from '../../config';
import { calendar, parseDate, texts } from '../../localization';
import type { Services } from '../../shell/services';
import type { PersonRecords } from '../../shell/storage/person-records';
import { overlays } from '../../toolkit';
import type { Entity } from './base-item-view-model';
import type { ChildRecords } from './child-records';
import { EntityDateManager } from './entity-date-manager';
import { pastOccurrences } from './shown-children';

export interface ParentEntity extends Omit<Entity, 'name'> {}

/** Kind of child record. It is the key in tables of texts such as `completeText`. */
type FriendlyName = 'symptom' | 'treatment';

/** Base class for the modules of conditions and of treatments. Scripts of clinics may replace single methods. */
export abstract class EntityModule<Parent extends ParentEntity, Child extends Entity> {
  abstract readonly entityName: string;
  abstract readonly childEntityName: string;
  abstract readonly childEntityFriendlyName: FriendlyName;
  readonly entityDateManager: EntityDateManager;
  /** record whose menu was opened by a long press on its row */
  currentEntityOptions?: { dataItem: { _id: string } };
  #currentId?: string;
  #currentChildId?: string;

  constructor(protected readonly services: Services) {
    this.entityDateManager = new EntityDateManager(services);
    // When another person becomes active, closes the window that asks for a day, because the window is about a record
    // of the previous person.
    services.activeProfileService.bind('activeProfileChanged', () => this.entityDateManager.onCancel());
  }

  /** list of active records; only these can be changed */
  protected abstract get active(): PersonRecords<Parent>;
  protected abstract get children(): ChildRecords<Parent, Child>;
  abstract childrenOf(parent: Parent): readonly Child[];
  protected abstract find(id: string): Parent | undefined;
  /** hides or shows the ended child records on the screen */
  abstract showHideCompleted(): void;

  /** active records */
  get entities(): readonly Parent[] {
    return this.active.items;
  }

  /** records that have ended, as far as they were loaded */
  abstract get oldEntities(): readonly Parent[];

  /** the record whose view is open */
  get currentEntity(): Parent | undefined {
    return this.#currentId ? this.find(this.#currentId) : undefined;
  }

  set currentEntity(record: Pick<Parent, '_id'> | undefined) {
    this.#currentId = record?._id;
  }

  get currentChildEntity(): Child | undefined {
    const { currentEntity } = this;
    return currentEntity && this.childrenOf(currentEntity).find(({ _id }) => _id === this.#currentChildId);
  }

  set currentChildEntity(child: Pick<Child, '_id'> | undefined) {
    this.#currentChildId = child?._id;
  }

  get canDelete(): boolean {
    return this.services.user.canWrite && !config.featuresConfig.disableDeleteData;
  }

  getPastOccurrences(child: Child): Child[] {
    const { currentEntity } = this;
    return currentEntity ? pastOccurrences(this.childrenOf(currentEntity), child) : [];
  }

  /** Marks a child record as ended, after asking when it ended. `callback` is called as soon as the list shows the
   *  record as ended. */
  async markChildEntityAsComplete(child: Child, callback?: () => void): Promise<void> {
    const { currentEntity: parent } = this;
    if (!parent || this.services.dialogs.checkForOffline()) return;
    const date = await this.entityDateManager.completeEntity(
      texts.completeText[this.childEntityFriendlyName],
      parseDate(child.dateCreated),
      child.name,
    );
    if (!date) return;
    await this.confirmChildEntityComplete(async () => {
      const dateCompleted = date.toISOString();
      const end = { isActive: false, dateCompleted } as Partial<Child>;
      const ending = this.children.change(parent._id, child._id, { ...end, dateUpdated: dateCompleted }, end);
      callback?.();
      if (await this.saves(ending)) this.onChildEntityCompleted(child);
    });
  }

  /** Adds a new record for a symptom or treatment item that has ended and now begins again. */
  async markChildEntityAsReoccurring(child = this.currentChildEntity, done?: (child: Child) => void): Promise<void> {
    if (!child || this.services.dialogs.checkForOffline()) return;
    const date = await this.showMarkReoccurConfirm(this.childEntityFriendlyName, child.name);
    // Despite its name, `confirmChildEntityComplete` is also called before something begins again.
    if (date) await this.confirmChildEntityComplete(() => this.recreateChildEntity(child, date, done));
  }

  showMarkReoccurConfirm(kind: 'condition' | FriendlyName, name?: string): Promise<Date | undefined> {
    return this.entityDateManager.recreateEntity(texts.occursAgainText[kind], name);
  }

  /** Adds a child record. Resolves with the stored record, or with undefined if it couldn't be stored. `form`: the form
   *  in which the patient has entered the record. */
  async createChildEntity(
    child: Partial<Child>,
    done?: (child: Child) => void,
    parentId = this.currentEntity?._id,
    form?: object,
  ): Promise<Child | undefined> {
    const { dialogs, loadingTool } = this.services;
    if (!parentId || dialogs.checkForOffline()) return;
    const adding = this.children.add(parentId, child, form);
    if (!(await this.saves(loadingTool.guardSlowSave(adding)))) return;
    const added = await adding;
    this.onChildEntityCreated(added);
    done?.(added);
    return added;
  }

  /** Changes the start date of the shown child record. Resolves with false if the date wasn't stored. */
  async changeChildEntityDateCreated(date: Date): Promise<boolean> {
    const { currentChildEntity: child, currentEntity: parent } = this;
    if (!child || !parent) return false;
    const dateCreated = date.toISOString();
    const change = { dateCreated, dateUpdated: dateCreated } as Partial<Child>;
    return this.saves(this.children.change(parent._id, child._id, change));
  }

  /** Deletes a child record without asking. The user has been asked before, or has chosen "Delete" on the record's
   *  row. */
  async deleteChildEntity(child: Child): Promise<boolean> {
    const { currentEntity: parent } = this;
    if (!parent || this.services.dialogs.checkForOffline()) return false;
    const deleting = this.children.remove(parent._id, child._id);
    this.onChildEntityDeleted(child);
    if (!(await this.deletes(deleting))) return false;
    this.onChildEntityPurged(child);
    return true;
  }

  /** Opens the view of a child record after a press on its row. */
  navigateToChildEntity({ dataItem: child }: { dataItem: Child }): void {
    const { currentEntity: parent } = this;
    if (!parent) return;
    this.currentChildEntity = child;
    this.prepareChildEntity(child, parent.isActive);
  }

  /** Opens the view of a child record. Called by "Edit" in the menu of its row. */
  editListChildEntity(): void {
    this.navigateToChildEntity(this.currentEntityOptions as { dataItem: Child });
  }

  deleteListChildEntity(): void {
    void this.deleteChildEntity(this.currentEntityOptions!.dataItem as Child);
  }

  /** Opens the menu in the view of a record. */
  openEntityMenu({ isActive }: Pick<Entity, 'isActive'>, type: string, anchor?: Element): void {
    overlays.get(`${isActive ? 'active' : 'old'}${type}Menu`)?.open(anchor);
  }

  /** Ends the child record whose view is open, and closes that view. */
  async markClientChildEntityAsComplete(): Promise<void> {
    const { viewService } = this.services;
    const { currentChildEntity: child } = this;
    const screen = viewService.getCurrentViewModel()!;
    if (child) await this.markChildEntityAsComplete(child, () => viewService.leave(screen));
  }

  async deleteClientChildEntity(): Promise<void> {
    const { dialogs, viewService } = this.services;
    const { currentChildEntity: child } = this;
    const screen = viewService.getCurrentViewModel()!;
    if (!child || !(await dialogs.showConfirm(texts.permanentDelete[this.childEntityFriendlyName]))) return;
    if (dialogs.checkForOffline()) return;
    void this.deleteChildEntity(child);
    viewService.leave(screen);
  }

  /** Resolves with true if `change` succeeds. Otherwise shows the error and resolves with false. The list has already
   *  rolled back a failed change. */
  protected async succeeds(change: Promise<unknown>): Promise<boolean> {
    try {
      await change;
      return true;
    } catch (error) {
      void this.services.dialogs.showMessage(error);
      return false;
    }
  }

  /** Resolves with true if `change` succeeds, and announces "Saved" to screen readers. Otherwise shows the error and
   *  resolves with false. */
  protected async saves(change: Promise<unknown>): Promise<boolean> {
    const isSaved = await this.succeeds(change);
    if (isSaved) this.services.loadingTool.tellSaved();
    return isSaved;
  }

  /** Resolves with true if `change` succeeds, and announces "Deleted" to screen readers. Otherwise shows the error and
   *  resolves with false. */
  protected async deletes(change: Promise<unknown>): Promise<boolean> {
    const isDeleted = await this.succeeds(change);
    if (isDeleted) this.services.loadingTool.tellDeleted();
    return isDeleted;
  }

  // Hooks: the modules and a clinic's scripts replace these methods with their own.

  /** Called before a child record, such as a symptom of a condition, is ended or started again. The module for
   *  conditions also calls this before a condition itself is started again. A clinic's script can prevent the change by
   *  not calling `proceed`. */
  async confirmChildEntityComplete(proceed: () => unknown): Promise<void> {
    await proceed();
  }
  /** Opens the view of a child record. */
  abstract prepareChildEntity(child: Child, isParentActive?: boolean): void;
  abstract recreateChildEntity(child: Child, date: Date, done?: (child: Child) => void): Promise<void>;
  onChildEntityCompleted(_child: Child): void {}
  onChildEntityCreated(_child: Child): void {}
  onChildEntityDeleted(_child: Child): void {}
  onChildEntityPurged(_child: Child): void {}
}

/** Returns the date, or the present time if the date is missing or in the future. */
export function notLater(date: Date | null): Date {
  const now = calendar.now();
  return date && date < now ? date : now;
}
