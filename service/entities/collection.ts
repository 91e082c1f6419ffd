import { changeTime, type Entity, newId, type Person } from '../world';
import type { Fields } from './fields';
import { keepOldValues } from './history';
import type { Kind } from './kind';

/** The application keeps the time that it sends: another one would only make it load everything again. */
const timeOf = ({ dateUpdated }: Fields): string =>
  typeof dateUpdated === 'string' && Date.parse(dateUpdated) ? new Date(dateUpdated).toISOString() : changeTime();

/** The record whose children are meant, and the first part of their path. */
export interface Parent {
  record: Entity;
  service: string;
}

/** The records of one kind, or those inside one of its records. All writes pass here: each has one time, which
 *  the record, its parent and the person's `dates` share, so that the application's caches notice it. */
export class Collection {
  constructor(
    private readonly kind: Kind,
    private readonly person: Person,
    private readonly parent?: Parent,
  ) {}

  get records(): Entity[] {
    if (!this.parent) return this.person.records(this.kind.name);
    const list = this.kind.children![this.parent.service]!;
    this.parent.record[list] ??= [];
    return this.parent.record[list] as Entity[];
  }

  find(id: string): Entity | undefined {
    return this.records.find((record) => record._id === id);
  }

  add(fields: Fields): Entity {
    const time = changeTime();
    const defaults = this.kind.defaults?.[this.parent?.service ?? this.kind.name];
    const record: Entity = {
      dateCreated: time,
      ...structuredClone(defaults),
      ...fields,
      _id: newId(),
      dateUpdated: time,
    };
    this.change(record, time, () => this.records.push(record));
    return record;
  }

  update(record: Entity, changes: Fields): Entity {
    const fields = this.kind.accept?.[this.parent?.service ?? this.kind.name]?.(changes) ?? changes;
    const time = timeOf(fields);
    this.change(record, time, () => {
      keepOldValues(this.kind.histories ?? [], record, fields, time);
      Object.assign(record, fields, { _id: record._id });
    });
    return record;
  }

  /** Answers the time of the change. */
  remove(record: Entity): string {
    const time = changeTime();
    this.change(record, time, () => this.records.splice(this.records.indexOf(record), 1), !this.parent);
    if (!this.parent) this.kind.removed?.(this.person, record);
    return time;
  }

  private change(record: Entity, time: string, alter: () => void, isRemoved = false): void {
    const owner = this.parent?.record ?? record;
    const before = this.kind.dates(owner, isRemoved);
    alter();
    record.dateUpdated = time;
    owner.dateUpdated = time;
    for (const key of [...before, ...this.kind.dates(owner, isRemoved)]) this.person.moveDate(key, time);
    if (!isRemoved) this.kind.changed?.(this.person, owner, time);
  }
}
