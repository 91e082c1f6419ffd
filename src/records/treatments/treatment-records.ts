import type { RestServices } from '../../shell/requests/rest-service';
import type { Services } from '../../shell/services';
import { PersonRecords, type RecordNeeds } from '../../shell/storage/person-records';
import { RawService } from '../../toolkit';
import type { ConditionChange } from '../conditions/condition-records';
import { ChildRecords } from '../core/child-records';
import { nameRefusal } from '../core/shown-children';
import type { Condition } from '../model/condition';
import type { Treatment, TreatmentItem } from '../model/treatment';

declare module '../../shell/services' {
  interface Services {
    treatmentRecords: TreatmentRecords;
  }
}

type Needs = RecordNeeds & Pick<Services, 'conditionRecords' | 'recordSender'>;

const mapTexts = (treatment: Treatment, change: (text: string) => string): Treatment => ({
  ...treatment,
  conditionName: change(treatment.conditionName ?? ''),
  items: (treatment.items ?? []).map((item) => ({ ...item, name: change(item.name) })),
});

/** Treatments of the person shown, with their items. Changes are optimistic updates with rollback. */
export class TreatmentRecords extends RawService {
  /** treatments of active conditions */
  readonly active: PersonRecords<Treatment>;
  /** treatments of past conditions: the latest ones, and those that were opened */
  readonly past: PersonRecords<Treatment>;
  readonly items: ChildRecords<Treatment, TreatmentItem>;

  constructor(services: Needs) {
    super();
    this.active = new PersonRecords<Treatment>(services, { key: 'activeTreatments', mapTexts });
    this.past = new PersonRecords<Treatment>(services, { key: 'oldTreatments', mapTexts });
    this.items = new ChildRecords(services, this.active, ({ treatmentItem }) => treatmentItem, {
      readParents: async (id, server) => {
        // Reads only the treatment with this `id`, because all treatments together may contain years of answers about
        // doses. The treatment is found by its condition: each condition has exactly one.
        const found = await readOf(this.active.find(id, server)?.conditionId, server);
        return found.filter(({ isActive }) => isActive);
      },
      read: ({ items }) => items,
      write: (treatment, items) => ({ ...treatment, items }),
      decode: (item) => this.active.decode({ items: [item] } as unknown as Treatment).items[0]!,
      isSame: (item, wanted) => item.isActive && item.name === wanted.name,
      refusal: (items, { name = '' }) => nameRefusal(items, name, 'treatment'),
    });
    const { conditionRecords } = services;
    // Adds the treatment that the service has created with a new condition. If another person is shown by now, the
    // condition isn't in the list, so nothing is added.
    conditionRecords.bind('created', ({ condition, treatment }) => {
      if (treatment && conditionRecords.active.find(condition._id)) void this.active.add(async () => treatment);
    });
    conditionRecords.bind('changing', (change) => this.#follow(change));
  }

  find(id: string | undefined): Treatment | undefined {
    return id ? (this.active.find(id) ?? this.past.find(id)) : undefined;
  }

  of({ _id }: Pick<Condition, '_id'>): Treatment | undefined {
    return [...this.active.items, ...this.past.items].find(({ conditionId }) => conditionId === _id);
  }

  /** Resolves with the treatment of a condition. Reads it from the service if no list contains it yet. Rejects with an
   *  error for the user. */
  async read(condition: Condition): Promise<Treatment | undefined> {
    const list = condition.isActive ? this.active : this.past;
    await list.refresh();
    if (this.of(condition)) return this.of(condition);
    await list.change({
      send: (server) => readOf(condition._id, server),
      accept: (items, found) => [
        ...items.filter(isOther(found[0])),
        ...found.slice(0, 1).map((one) => list.decode(one)),
      ],
    });
    return this.of(condition);
  }

  /** Updates the treatment in the lists when its condition changes. The service updates the stored treatment itself. */
  #follow({ condition, isRemoved, send }: ConditionChange): void {
    const treatment = this.of(condition);
    if (!treatment) return;
    const { dateCompleted, isActive, name: conditionName } = condition;
    const carryOver = (item: Treatment): Treatment => ({ ...item, conditionName, dateCompleted, isActive });
    const changes: Promise<unknown>[] = [];
    if (isRemoved) changes.push(...[this.active, this.past].map((list) => list.remove(treatment._id, send)));
    else if (isActive) changes.push(this.active.changeOne(treatment._id, send, carryOver));
    else {
      changes.push(this.active.remove(treatment._id, send));
      changes.push(
        this.past.change({ send, show: (items) => [...items.filter(isOther(treatment)), carryOver(treatment)] }),
      );
    }
    // `send` is the request that changes the condition. `ConditionRecords` already reports its error, so the error is
    // ignored here.
    for (const change of changes) change.catch(() => {});
  }
}

const readOf = async (conditionId: string | undefined, { treatment }: RestServices): Promise<Treatment[]> =>
  conditionId ? treatment.getWhere({ conditionId: { $objectId: conditionId } }) : [];

const isOther =
  (treatment: Treatment | undefined) =>
  ({ _id }: Treatment): boolean =>
    _id !== treatment?._id;
