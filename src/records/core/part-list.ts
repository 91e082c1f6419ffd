import { config } from '../../config';
import type { Services } from '../../shell/services';
import { ViewModel } from '../../toolkit';
import type { Condition } from '../model/condition';
import type { Entity } from './base-item-view-model';
import type { EntityModule, ParentEntity } from './entity-module';

type MenuOwner = Pick<
  EntityModule<ParentEntity, Entity>,
  'childEntityName' | 'currentEntityOptions' | 'deleteListChildEntity' | 'editListChildEntity'
>;

/** Base class for the lists in a condition, such as its notes. They can be changed as long as the condition is
 *  active. */
export abstract class PartList<Item extends { _id: string }, Module extends MenuOwner = MenuOwner> extends ViewModel {
  constructor(
    protected readonly services: Pick<Services, 'moduleService' | 'user'>,
    protected readonly module: Module,
    protected readonly condition: () => Condition,
  ) {
    super();
  }

  /** items that are shown, one in each row */
  abstract get items(): Item[];
  abstract add(): void;
  abstract delete(item: Item): void;

  get isEmpty(): boolean {
    return this.items.length === 0;
  }

  get isParentActive(): boolean {
    return this.condition().isActive;
  }

  get canWrite(): boolean {
    return this.isParentActive && this.services.user.canWrite;
  }

  get canDelete(): boolean {
    return this.canWrite && !config.featuresConfig.disableDeleteData;
  }

  /** Opens the menu of a row after a long press. */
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
}
