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

/** What the texts call a child. */
type FriendlyName = 'symptom' | 'treatment';

/** What conditions with their symptoms and treatments with their items have in common: the record that is shown, the one
 *  inside it, and the questions before they end, begin again or are deleted. Editions extend it and replace its functions,
 *  so each step is called through the module. */
export abstract class EntityModule<Parent extends ParentEntity, Child extends Entity> {
  abstract readonly entityName: string;
  abstract readonly childEntityName: string;
  abstract readonly childEntityFriendlyName: FriendlyName;
  readonly entityDateManager: EntityDateManager;
  /** the row whose menu a long press has opened */
  currentEntityOptions?: { dataItem: { _id: string } };
  #currentId?: string;
  #currentChildId?: string;

  constructor(protected readonly services: Services) {
    this.entityDateManager = new EntityDateManager(services);
    // The question was about the records of the person before.
    services.activeProfileService.bind('activeProfileChanged', () => this.entityDateManager.onCancel());
  }

  /** the records that can be changed */
  protected abstract get active(): PersonRecords<Parent>;
  protected abstract get children(): ChildRecords<Parent, Child>;
  abstract childrenOf(parent: Parent): readonly Child[];
  protected abstract find(id: string): Parent | undefined;
  /** of the children on the screen */
  abstract showHideCompleted(): void;

  /** those that last */
  get entities(): readonly Parent[] {
    return this.active.items;
  }

  /** those that have ended, as far as they were read */
  abstract get oldEntities(): readonly Parent[];

  /** The record whose screen is shown, as it is now. */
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

  /** Asks when it ended. `callback` runs once that is shown. */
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

  /** Asks since when. It then stands there as a new one, beside the one that ended. */
  async markChildEntityAsReoccurring(child = this.currentChildEntity, done?: (child: Child) => void): Promise<void> {
    if (!child || this.services.dialogs.checkForOffline()) return;
    const date = await this.showMarkReoccurConfirm(this.childEntityFriendlyName, child.name);
    if (date) await this.confirmChildEntityComplete(() => this.recreateChildEntity(child, date, done));
  }

  showMarkReoccurConfirm(kind: 'condition' | FriendlyName, name?: string): Promise<Date | undefined> {
    return this.entityDateManager.recreateEntity(texts.occursAgainText[kind], name);
  }

  /** Answers the new one, or nothing when it couldn't be stored. `form`: where it was entered. */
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

  /** Answers false when it was not stored. */
  async changeChildEntityDateCreated(date: Date): Promise<boolean> {
    const { currentChildEntity: child, currentEntity: parent } = this;
    if (!child || !parent) return false;
    const dateCreated = date.toISOString();
    const change = { dateCreated, dateUpdated: dateCreated } as Partial<Child>;
    return this.saves(this.children.change(parent._id, child._id, change));
  }

  /** Without a question: whoever asks for it has seen what it deletes. */
  async deleteChildEntity(child: Child): Promise<boolean> {
    const { currentEntity: parent } = this;
    if (!parent || this.services.dialogs.checkForOffline()) return false;
    const deleting = this.children.remove(parent._id, child._id);
    this.onChildEntityDeleted(child);
    if (!(await this.deletes(deleting))) return false;
    this.onChildEntityPurged(child);
    return true;
  }

  /** A press on its row. */
  navigateToChildEntity({ dataItem: child }: { dataItem: Child }): void {
    const { currentEntity: parent } = this;
    if (!parent) return;
    this.currentChildEntity = child;
    this.prepareChildEntity(child, parent.isActive);
  }

  /** The menu that a long press on its row opens. */
  editListChildEntity(): void {
    this.navigateToChildEntity(this.currentEntityOptions as { dataItem: Child });
  }

  deleteListChildEntity(): void {
    void this.deleteChildEntity(this.currentEntityOptions!.dataItem as Child);
  }

  /** The menu of a record's own screen. */
  openEntityMenu({ isActive }: Pick<Entity, 'isActive'>, type: string, anchor?: Element): void {
    overlays.get(`${isActive ? 'active' : 'old'}${type}Menu`)?.open(anchor);
  }

  /** The menu of the child's own screen, which closes with it. */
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

  /** Says what went wrong: the change is taken back then. */
  protected async succeeds(change: Promise<unknown>): Promise<boolean> {
    try {
      await change;
      return true;
    } catch (error) {
      void this.services.dialogs.showMessage(error);
      return false;
    }
  }

  /** The same for what the patient has entered: who can't see that it stands there hears it. */
  protected async saves(change: Promise<unknown>): Promise<boolean> {
    const isSaved = await this.succeeds(change);
    if (isSaved) this.services.loadingTool.tellSaved();
    return isSaved;
  }

  /** The row has gone at once. */
  protected async deletes(change: Promise<unknown>): Promise<boolean> {
    const isDeleted = await this.succeeds(change);
    if (isDeleted) this.services.loadingTool.tellDeleted();
    return isDeleted;
  }

  // For modules and editions: what they do at these points.

  /** A step before something ends or begins again. It goes on with `proceed`. */
  async confirmChildEntityComplete(proceed: () => unknown): Promise<void> {
    await proceed();
  }
  /** Shows the child's own screen. */
  abstract prepareChildEntity(child: Child, isParentActive?: boolean): void;
  abstract recreateChildEntity(child: Child, date: Date, done?: (child: Child) => void): Promise<void>;
  onChildEntityCompleted(_child: Child): void {}
  onChildEntityCreated(_child: Child): void {}
  onChildEntityDeleted(_child: Child): void {}
  onChildEntityPurged(_child: Child): void {}
}

/** Nothing begins or ends in the future. */
export function notLater(date: Date | null): Date {
  const now = calendar.now();
  return date && date < now ? date : now;
}
