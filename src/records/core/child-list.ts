import { format, texts } from '../../localization';
import type { Entity } from './base-item-view-model';
import type { EntityModule, ParentEntity } from './entity-module';
import { PartList } from './part-list';
import { shownChildren } from './shown-children';

type RowOwner<Item extends Entity> = Pick<
  EntityModule<ParentEntity, Item>,
  | 'childEntityName'
  | 'currentEntityOptions'
  | 'deleteChildEntity'
  | 'deleteListChildEntity'
  | 'editListChildEntity'
  | 'markChildEntityAsComplete'
  | 'markChildEntityAsReoccurring'
  | 'navigateToChildEntity'
  | 'showHideCompleted'
>;

/** Base class for the list of a condition's symptoms or treatment items. Items with the same name share one row. */
export abstract class ChildList<
  Item extends Entity = Entity,
  Module extends RowOwner<Item> = RowOwner<Item>,
> extends PartList<Item, Module> {
  completedEntitiesHidden = false;

  protected abstract get children(): readonly Item[];

  get items(): Item[] {
    const { completedEntitiesHidden, shown } = this;
    return completedEntitiesHidden ? shown.filter(({ isActive }) => isActive) : shown;
  }

  override get isEmpty(): boolean {
    return this.children.length === 0;
  }

  /** Returns a text such as "2 of 5 past". If it is empty, the button that hides past items is missing too. */
  get completedText(): string {
    const { shown } = this;
    const completed = shown.filter(({ isActive }) => !isActive).length;
    return completed && this.isParentActive ? format(texts.summaryPast, completed, shown.length) : '';
  }

  toggleCompleted(): void {
    this.module.showHideCompleted();
  }

  showHideCompleted(): void {
    this.completedEntitiesHidden = !this.completedEntitiesHidden;
  }

  open(item: Item): void {
    this.module.navigateToChildEntity({ dataItem: item });
  }

  /** Ends an active item, or adds an ended one again. */
  toggle(item: Item): void {
    if (item.isActive) void this.module.markChildEntityAsComplete(item);
    else void this.module.markChildEntityAsReoccurring(item);
  }

  delete(item: Item): void {
    void this.module.deleteChildEntity(item);
  }

  protected get shown(): Item[] {
    return shownChildren(this.children);
  }
}
