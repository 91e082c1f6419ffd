import { format, texts } from '../../localization';
import type { Services } from '../../shell/services';
import { ViewModel } from '../../toolkit';
import type { Entity } from './base-item-view-model';
import type { EntityModule, ParentEntity } from './entity-module';
import { shownChildren } from './shown-children';

type RowOwner<Item extends Entity> = Pick<
  EntityModule<ParentEntity, Item>,
  'childEntityName' | 'currentEntityOptions' | 'deleteListChildEntity' | 'editListChildEntity' | 'showHideCompleted'
>;

/** The symptoms of a condition, or what is taken for it: one row for each name. */
export abstract class ChildList<Item extends Entity> extends ViewModel {
  completedEntitiesHidden = false;

  constructor(
    protected readonly services: Pick<Services, 'moduleService' | 'user'>,
    protected readonly module: RowOwner<Item>,
  ) {
    super();
  }

  /** A long press on a row opens its menu. */
  hold(item: Item): void {
    this.module.currentEntityOptions = { dataItem: item };
    this.services.moduleService.prepareActionSheet(this.module.childEntityName);
  }

  editHeld(): void {
    this.module.editListChildEntity();
  }

  deleteHeld(): void {
    this.module.deleteListChildEntity();
  }

  protected abstract get children(): readonly Item[];
  abstract get isParentActive(): boolean;

  get items(): Item[] {
    const { completedEntitiesHidden, shown } = this;
    return completedEntitiesHidden ? shown.filter(({ isActive }) => isActive) : shown;
  }

  get isEmpty(): boolean {
    return this.children.length === 0;
  }

  /** How many have ended, while the condition lasts: they can be hidden then. */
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

  protected get shown(): Item[] {
    return shownChildren(this.children);
  }
}
