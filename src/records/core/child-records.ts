import { texts } from '../../localization';
import { hasAll } from '../../shell/requests/change-once';
import { conflictError } from '../../shell/requests/request-error';
import type { ChildRestService, RestServices } from '../../shell/requests/rest-service';
import type { IsoDate } from '../../shell/requests/wire-types';
import type { Services } from '../../shell/services';
import type { PersonRecords } from '../../shell/storage/person-records';

interface Entity {
  _id: string;
  dateUpdated: IsoDate;
}

/** Where a parent keeps its children. */
interface Place<Parent, Child> {
  /** Active parents as the service has them, at least this one: it answers no children by themselves. */
  readParents(id: string, server: RestServices): Promise<readonly Parent[]>;
  read(parent: Parent): readonly Child[] | undefined;
  write(parent: Parent, children: Child[]): Parent;
  /** A child that comes alone, with its texts as the service stores them. */
  decode(child: Child): Child;
  /** Whether a child may be the one that was sent: its answer may have got lost. */
  isSame(child: Child, wanted: Partial<Child>): boolean;
  /** Why a new one can't stand beside those that are there, for the patient; otherwise empty. */
  refusal?(children: readonly Child[], wanted: Partial<Child>): string;
}

/** The service answers a change with the record, or only with the time. */
const changeTimeOf = (reply: { dateUpdated?: IsoDate } | IsoDate | undefined): IsoDate | undefined =>
  typeof reply === 'object' ? reply.dateUpdated : reply;

/** What belongs to one active record, such as the symptoms of a condition. A change of theirs is one of the parent. */
export class ChildRecords<Parent extends Entity, Child extends Entity> {
  /** What stood on the screen when a form sent something first. */
  readonly #seen = new WeakMap<object, ReadonlySet<string>>();

  constructor(
    private readonly services: Pick<Services, 'recordSender'>,
    private readonly parents: PersonRecords<Parent>,
    private readonly serviceOf: (server: RestServices) => ChildRestService<Child>,
    private readonly place: Place<Parent, Child>,
  ) {}

  /** It appears with the service's answer. `form`: see `RecordSender`. */
  add(parentId: string, child: Partial<Child>, form?: object): Promise<Child> {
    return this.parents.changeOne(
      parentId,
      (server) => this.#send(parentId, child, server, form),
      undefined,
      (parent, added) => this.#write(parent, [...this.#others(parent, added._id), added], added.dateUpdated),
    );
  }

  /** As the service has it now, which is shown, too: another device may have changed it, or an answer was lost. Rejects with what
   *  the user may read. */
  read(parentId: string, id: string): Promise<Child> {
    const find = (children: readonly Child[] = []) => children.find(({ _id }) => _id === id);
    const show = (parent: Parent, child: Child) => this.#exchange(parent, id, () => child);
    return this.parents.changeOne(
      parentId,
      async (server) => {
        const child = find(await this.#readChildren(parentId, server));
        if (!child) throw conflictError(texts.goneElsewhere);
        return child;
      },
      undefined,
      show,
      (parent) => Boolean(find(this.place.read(parent))),
    );
  }

  /** Shows the change at once. `sent` is what the service gets of it, if that isn't all; where it is completed with what the
   *  service has, that is shown, too. */
  async change(
    parentId: string,
    id: string,
    fields: Partial<Child>,
    sent: Partial<Child> | (() => Promise<Partial<Child>>) = fields,
  ): Promise<void> {
    let shown = fields;
    const show = (parent: Parent) =>
      this.#exchange(parent, id, (child) => ({ ...child, ...shown }), fields.dateUpdated);
    const hasChild = (parent: Parent) => Boolean(this.place.read(parent)?.some(({ _id }) => _id === id));
    const send = async (server: RestServices) => {
      const service = this.serviceOf(server);
      if (typeof sent !== 'function') return service.updateOne(parentId, id, sent);
      const completed = await sent();
      shown = { ...completed, ...fields };
      return service.updateOne(parentId, id, completed);
    };
    await this.parents.changeOne(parentId, send, show, withTime, hasChild);
  }

  async remove(parentId: string, id: string): Promise<void> {
    const show = (parent: Parent) => this.#write(parent, this.#others(parent, id));
    await this.parents.changeOne(parentId, (server) => this.serviceOf(server).deleteOne(parentId, id), show, withTime);
  }

  #send(parentId: string, child: Partial<Child>, server: RestServices, form?: object): Promise<Child> {
    const { decode, isSame, refusal } = this.place;
    const service = this.serviceOf(server);
    const readAll = () => this.#readChildren(parentId, server);
    let siblings: Promise<readonly Child[]> | undefined;
    const readSiblings = async () => {
      const children = await readAll();
      const problem = refusal?.(children, child);
      if (problem) throw conflictError(problem);
      return children;
    };
    // A second try has its list from the first one, and much may have happened since.
    const compare = () => (siblings ??= readSiblings());
    const seen = this.#seenBefore(form, parentId, server);
    const { dateCreated: _, ...what } = child as Partial<Child & { dateCreated: IsoDate }>;
    return this.services.recordSender.addToList<Child>({
      what: [parentId, what],
      // Who has left a form and fills in another one may mean the same: what is there by then tells.
      about: parentId,
      form,
      known: compare,
      send: async () => {
        await compare();
        return decode(await service.add(parentId, child));
      },
      read: readAll,
      // Who has seen it and writes the same again means another one, unless its name can't be there twice.
      isWanted: (stored) => isSame(stored, child) && Boolean(refusal || !seen.has(stored._id)),
      correct: async (stored) => {
        if (hasAll(stored, child)) return stored;
        const reply = await service.updateOne(parentId, stored._id, child);
        return { ...stored, ...child, dateUpdated: changeTimeOf(reply) ?? stored.dateUpdated };
      },
    });
  }

  #seenBefore(form: object = {}, parentId: string, server: RestServices): ReadonlySet<string> {
    const parent = this.parents.find(parentId, server);
    const seen = this.#seen.get(form) ?? new Set(parent && this.place.read(parent)?.map(({ _id }) => _id));
    this.#seen.set(form, seen);
    return seen;
  }

  /** As the service has them now. Nobody looks at what belongs to a parent that has ended: nothing is added there. */
  async #readChildren(parentId: string, server: RestServices): Promise<readonly Child[]> {
    const { read, readParents } = this.place;
    const parents = await this.parents.readNow(server, () => readParents(parentId, server));
    const parent = parents.find(({ _id }) => _id === parentId);
    if (!parent) throw conflictError(texts.goneElsewhere);
    return read(parent) ?? [];
  }

  #others(parent: Parent, id: string): Child[] {
    return (this.place.read(parent) ?? []).filter(({ _id }) => _id !== id);
  }

  #exchange(parent: Parent, id: string, change: (child: Child) => Child, dateUpdated?: IsoDate): Parent {
    const children = this.place.read(parent) ?? [];
    return this.#write(
      parent,
      children.map((child) => (child._id === id ? change(child) : child)),
      dateUpdated,
    );
  }

  #write(parent: Parent, children: Child[], dateUpdated = parent.dateUpdated): Parent {
    return { ...this.place.write(parent, children), dateUpdated };
  }
}

/** The time of the change is the service's. */
export const withTime = <Item extends Entity>(item: Item, reply: { dateUpdated?: IsoDate } | IsoDate): Item => ({
  ...item,
  dateUpdated: changeTimeOf(reply) ?? item.dateUpdated,
});
