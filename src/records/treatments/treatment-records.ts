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

/** What the person shown takes for their conditions. Changes are those of `PersonRecords`. */
export class TreatmentRecords extends RawService {
  /** of conditions that last */
  readonly active: PersonRecords<Treatment>;
  /** of past conditions: the first ones, and those that somebody has looked at */
  readonly past: PersonRecords<Treatment>;
  readonly items: ChildRecords<Treatment, TreatmentItem>;

  constructor(services: Needs) {
    super();
    this.active = new PersonRecords<Treatment>(services, { key: 'activeTreatments', mapTexts });
    this.past = new PersonRecords<Treatment>(services, { key: 'oldTreatments', mapTexts });
    this.items = new ChildRecords(services, this.active, ({ treatmentItem }) => treatmentItem, {
      readParents: async (id, server) => {
        // Years of answers to all the others would take their time on a bad line.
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
    // Meanwhile somebody else may be shown.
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

  /** Gets the treatment of a condition if no list has it yet. Rejects with what the user may read. */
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

  /** The service carries a change of a condition over to its treatment. */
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
    // Whoever changes the condition tells the user what went wrong.
    for (const change of changes) change.catch(() => {});
  }
}

const readOf = async (conditionId: string | undefined, { treatment }: RestServices): Promise<Treatment[]> =>
  conditionId ? treatment.getWhere({ conditionId: { $objectId: conditionId } }) : [];

const isOther =
  (treatment: Treatment | undefined) =>
  ({ _id }: Treatment): boolean =>
    _id !== treatment?._id;
