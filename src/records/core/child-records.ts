import type { ChildRestService } from '../../shell/requests/rest-service';
import type { IsoDate } from '../../shell/requests/wire-types';
import type { Services } from '../../shell/services';
import type { PersonRecords } from '../../shell/storage/person-records';

interface Entity {
  _id: string;
  dateUpdated: IsoDate;
}

/** Where a parent keeps its children. */
interface Place<Parent, Child> {
  read(parent: Parent): readonly Child[] | undefined;
  write(parent: Parent, children: Child[]): Parent;
  /** A child that comes alone, with its texts as the service stores them. */
  decode(child: Child): Child;
  /** Whether a child says what another one was to say: it may have been stored though its answer got lost. */
  isSame(child: Child, wanted: Partial<Child>): boolean;
}

/** The service answers a change with the record, or only with the time. */
export const changeTimeOf = (reply: { dateUpdated?: IsoDate } | IsoDate | undefined): IsoDate | undefined =>
  typeof reply === 'object' ? reply.dateUpdated : reply;

/** What belongs to one active record, such as the symptoms of a condition. A change of theirs is one of the parent. */
export class ChildRecords<Parent extends Entity, Child extends Entity> {
  constructor(
    private readonly services: Pick<Services, 'recordSender'>,
    private readonly parents: PersonRecords<Parent>,
    private readonly service: () => ChildRestService<Child>,
    private readonly place: Place<Parent, Child>,
  ) {}

  /** It appears with the service's answer. */
  add(parentId: string, child: Partial<Child>): Promise<Child> {
    return this.parents.changeOne(
      parentId,
      () => this.#send(parentId, child),
      undefined,
      (parent, added) =>
        this.#write(parent, [...this.#others(parent, added._id), added], added.dateUpdated ?? parent.dateUpdated),
    );
  }

  /** Shows the change at once. `sent` is what the service gets of it, if that isn't all. */
  async change(parentId: string, id: string, fields: Partial<Child>, sent: Partial<Child> = fields): Promise<void> {
    const { read } = this.place;
    const show = (parent: Parent) =>
      this.#write(
        parent,
        (read(parent) ?? []).map((child) => (child._id === id ? { ...child, ...fields } : child)),
        fields.dateUpdated ?? parent.dateUpdated,
      );
    const hasChild = (parent: Parent) => Boolean(read(parent)?.some(({ _id }) => _id === id));
    const send = () => this.service().updateOne(parentId, id, sent);
    await this.parents.changeOne(parentId, send, show, withTime, hasChild);
  }

  async remove(parentId: string, id: string): Promise<void> {
    const show = (parent: Parent) => this.#write(parent, this.#others(parent, id), parent.dateUpdated);
    await this.parents.changeOne(parentId, () => this.service().deleteOne(parentId, id), show, withTime);
  }

  async #send(parentId: string, child: Partial<Child>): Promise<Child> {
    const { decode, isSame, read } = this.place;
    const parent = this.parents.find(parentId);
    const { dateCreated: _, ...what } = child as Partial<Child & { dateCreated: IsoDate }>;
    const added = await this.services.recordSender.addToList<Child>({
      what: [parentId, what],
      known: (parent && read(parent)) ?? [],
      send: () => this.service().add(parentId, child),
      read: () => this.service().getAll(parentId),
      isWanted: (stored) => isSame(decode(stored), child),
    });
    return decode(added);
  }

  #others(parent: Parent, id: string): Child[] {
    return (this.place.read(parent) ?? []).filter(({ _id }) => _id !== id);
  }

  #write(parent: Parent, children: Child[], dateUpdated: IsoDate): Parent {
    return { ...this.place.write(parent, children), dateUpdated };
  }
}

/** The time of the change is the service's. */
export const withTime = <Item extends Entity>(item: Item, reply: { dateUpdated?: IsoDate } | IsoDate): Item => ({
  ...item,
  dateUpdated: changeTimeOf(reply) ?? item.dateUpdated,
});
