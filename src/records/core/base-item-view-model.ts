import { parseDate, texts } from '../../localization';
import { leaveGoneRecord } from '../../shell/navigation/leave-gone-record';
import type { IsoDate } from '../../shell/requests/wire-types';
import type { Services } from '../../shell/services';
import { ViewModel } from '../../toolkit';
import { endOf } from './shown-children';

export interface Entity {
  _id: string;
  name: string;
  isActive: boolean;
  dateCreated: IsoDate;
  dateUpdated: IsoDate;
  dateCompleted?: IsoDate;
}

export interface Occurrence {
  dateCreated: Date | null;
  dateUpdated: Date | null;
}

/** Base class for the view of a symptom or a treatment item. */
export abstract class BaseItemViewModel<Item extends Entity, Events extends object = object> extends ViewModel<Events> {
  constructor(
    protected readonly services: Pick<Services, 'dialogs' | 'user' | 'viewService'>,
    parents: { bind(event: 'read', handler: () => void): () => void },
  ) {
    super();
    this.track(() => parents.bind('read', () => this.onViewShown()));
  }

  onViewShown(): void {
    const { viewService } = this.services;
    if (this.isParentActive && !this.isKept) leaveGoneRecord(this, () => viewService.leave(this), this.services);
  }

  /** the symptom or treatment item that is shown; after it was deleted, its last known version */
  abstract get item(): Item;
  abstract get isParentActive(): boolean;
  /** whether the records still contain the item */
  protected abstract get isKept(): boolean;
  /** Other records with the same name. A symptom that comes back is stored as a new record. */
  protected abstract get pastOccurrences(): Item[];

  get name(): string {
    return this.item.name;
  }

  get isActive(): boolean {
    return this.item.isActive;
  }

  get dateCreated(): Date | null {
    return parseDate(this.item.dateCreated);
  }

  get dateUpdated(): Date | null {
    return endOf(this.item);
  }

  get canChangeItem(): boolean {
    return this.isActive && this.isParentActive && !this.services.user.isShare;
  }

  get isReadOnly(): boolean {
    return !this.services.user.canWrite;
  }

  get canRecreateItem(): boolean {
    return !this.isActive && this.isParentActive;
  }

  get hasOneOccurrence(): boolean {
    return this.pastOccurrences.length === 0;
  }

  get occurrenceText(): string {
    return this.pastOccurrences.length > 1 ? texts.occursSeveralTimes : texts.pastOccurrence;
  }

  get dates(): Occurrence[] {
    return this.pastOccurrences.map((item) => ({ dateCreated: parseDate(item.dateCreated), dateUpdated: endOf(item) }));
  }
}
