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

/** Describes how a parent record, such as a condition, contains child records, such as symptoms. */
interface Place<Parent, Child> {
  /** Reads active parent records from the service: either all of them, or only some. The parent with this `id` must be
   *  among them if it is still active, because the caller takes a missing parent for one that has ended. */
  readParents(id: string, server: RestServices): Promise<readonly Parent[]>;
  read(parent: Parent): readonly Child[] | undefined;
  write(parent: Parent, children: Child[]): Parent;
  /** Returns a new child record with readable texts, because the service sends some texts with HTML entities such as
   *  "&amp;". This function is only for a record that has just been added, which the service returns without its
   *  parent. All other child records are decoded together with their parent. */
  decode(child: Child): Child;
  /** Returns whether the stored record `child` may be the new record `wanted`. Needed if the service's reply was lost
   *  after `wanted` was sent. */
  isSame(child: Child, wanted: Partial<Child>): boolean;
  /** Returns an error text for the patient if a new child record can't be added to the others, otherwise an empty
   *  string. */
  refusal?(children: readonly Child[], wanted: Partial<Child>): string;
}

/** Returns the time of the last change from the service's reply. The reply is either the whole record or only this
 *  time. */
const changeTimeOf = (reply: { dateUpdated?: IsoDate } | IsoDate | undefined): IsoDate | undefined =>
  typeof reply === 'object' ? reply.dateUpdated : reply;

/** Child records, such as the symptoms of a condition. They are stored inside their parent record. */
export class ChildRecords<Parent extends Entity, Child extends Entity> {
  /** For each form, the ids of the child records that existed before the form was sent for the first time. If the reply
   *  gets lost, the user may send the form again. A record with the same content whose id isn't in this set is then the
   *  one that the first attempt has stored. */
  readonly #seen = new WeakMap<object, ReadonlySet<string>>();

  constructor(
    private readonly services: Pick<Services, 'recordSender'>,
    private readonly parents: PersonRecords<Parent>,
    private readonly serviceOf: (server: RestServices) => ChildRestService<Child>,
    private readonly place: Place<Parent, Child>,
  ) {}

  /** `form`: any object that identifies the form, so that sending the form again adds no second record */
  add(parentId: string, child: Partial<Child>, form?: object): Promise<Child> {
    return this.parents.changeOne(
      parentId,
      (server) => this.#send(parentId, child, server, form),
      undefined,
      (parent, added) => this.#write(parent, [...this.#others(parent, added._id), added], added.dateUpdated),
    );
  }

  /** Reads a child record from the service, and updates it in the list. */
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

  /** Optimistic update: the list shows `fields` at once. `sent`: fields for the service, if they differ. */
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
    const compare = () => (siblings ??= readSiblings());
    const seen = this.#seenBefore(form, parentId, server);
    const { dateCreated: _, ...what } = child as Partial<Child & { dateCreated: IsoDate }>;
    return this.services.recordSender.addToList<Child>({
      what: [parentId, what],
      // Sends the child records of a parent one by one, because two equal ones sent together would both be stored.
      about: parentId,
      form,
      known: compare,
      send: async () => {
        // Checks for duplicates here too, because `known` isn't called when the user tries again after a failure.
        await compare();
        return decode(await service.add(parentId, child));
      },
      read: readAll,
      // Checks whether a stored record is the one that was just sent. A record that existed before (`seen`) normally
      // doesn't count, even if it has the same content, because a patient may write the same note twice. It does count
      // if duplicates are refused (`refusal`), because there can be only one such record then.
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

  /** Reads the child records of a parent record from the service. Rejects if another device has ended or deleted the
   *  parent, because nothing can be added to it then. */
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

/** Returns the record with the time of the change that the service's reply contains. If the reply contains no time,
 *  `dateUpdated` stays as it is. */
export const withTime = <Item extends Entity>(item: Item, reply: { dateUpdated?: IsoDate } | IsoDate): Item => ({
  ...item,
  dateUpdated: changeTimeOf(reply) ?? item.dateUpdated,
});
