import { changeTime, type Entity, newId, type Person } from '../world';
import type { Fields } from './fields';
import type { Kind } from './kind';
import { problemOf } from './known-fields';

/** Record that contains other records. `service` is the name of the contained records in the path of a request, such as
 *  "symptom". */
export interface Parent {
  record: Entity;
  service: string;
}

/** Records of one kind. Only changes through this class are noticed by the caches of the application. */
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

  /** Returns the records for the reply to a request. Records of some kinds aren't stored, but computed from other
   *  records. */
  get shown(): Fields[] {
    return this.kind.derive?.(this.person) ?? this.records;
  }

  find(id: string): Entity | undefined {
    return this.records.find((record) => record._id === id);
  }

  add(fields: Fields): Entity {
    const time = changeTime();
    const record: Entity = {
      dateCreated: time,
      ...structuredClone(this.kind.defaults?.[this.service]),
      ...fields,
      _id: newId(),
      dateUpdated: time,
    };
    this.checkFields(record);
    this.change(record, this.timeOf(record), () => this.records.push(record));
    return record;
  }

  update(record: Entity, changes: Fields): Entity {
    const fields = this.kind.accept?.[this.service]?.(changes) ?? changes;
    this.checkFields({ ...record, ...fields });
    const time = this.timeOf(record, fields.dateUpdated);
    const alter = () =>
      Object.assign(record, this.kind.keepOldValues?.(record, fields, time), fields, { _id: record._id });
    this.change(record, time, alter, { ...record });
    return record;
  }

  /** Returns a reply that says why the record can't be deleted, or `undefined` if it can. */
  refuseDeletion(record: Entity): Fields | undefined {
    return this.kind.refuseDeletion?.(record, this.person);
  }

  /** Removes a record and returns the time of its removal. */
  remove(record: Entity): string {
    const time = this.timeOf(record);
    const owner = this.parent?.record;
    const keys = this.kind.dates(owner ?? record, !owner);
    this.tellPast();
    this.records.splice(this.records.indexOf(record), 1);
    if (owner) this.settle(owner, time, keys);
    else {
      this.moveDates(keys, time);
      this.kind.removed?.(this.person, record);
    }
    return time;
  }

  private get service(): string {
    return this.parent?.service ?? this.kind.name;
  }

  /** Returns a time after the last change: other devices would miss a change with an earlier time. */
  private timeOf(record: Entity, sent?: unknown): string {
    const known = this.kind.dates(this.parent?.record ?? record, false).map((key) => this.person.dates[key] ?? '');
    const last = known.toSorted().at(-1) ?? '';
    const wanted = typeof sent === 'string' && Date.parse(sent) ? new Date(sent).toISOString() : '';
    // Keeps the time that the application sent. The application already shows the change with this time, for example in
    // the history of a vital sign.
    if (wanted > last) return wanted;
    const now = changeTime();
    return now > last ? now : new Date(Date.parse(last) + 1).toISOString();
  }

  private checkFields(record: Entity): void {
    const problem = problemOf(this.kind, this.service, record);
    if (problem) throw new Error(problem);
  }

  private change(record: Entity, time: string, alter: () => void, before?: Fields): void {
    const owner = this.parent?.record ?? record;
    const keys = this.kind.dates(owner, false);
    this.tellPast();
    alter();
    record.dateUpdated = time;
    this.kind.tell?.[this.service]?.(this.person, { service: this.service, owner, record, before });
    this.settle(owner, time, keys);
  }

  /** Makes sure that the person's history exists before a record changes. When the history is read for the first time,
   *  its past events are made from the records as they are at that moment. If this happened after the change, the
   *  history would contain the change twice. */
  private tellPast(): void {
    if (this.kind.tell?.[this.service]) this.person.records('action');
  }

  private settle(owner: Entity, time: string, keys: string[]): void {
    owner.dateUpdated = time;
    this.moveDates([...keys, ...this.kind.dates(owner, false)], time);
    this.kind.changed?.(this.person, owner, time);
  }

  private moveDates(keys: string[], time: string): void {
    for (const key of keys) this.person.moveDate(key, time);
  }
}
