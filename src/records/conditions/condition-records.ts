import { texts } from '../../localization';
import { getDecodedValue } from '../../shell/helpers/character-references';
import { conflictError } from '../../shell/requests/request-error';
import type { Filter, RestServices } from '../../shell/requests/rest-service';
import type { Services } from '../../shell/services';
import { PersonRecords, type RecordNeeds } from '../../shell/storage/person-records';
import { PAST_CONDITION_FIELDS } from '../../shell/storage/preloaded-lists';
import { RawService } from '../../toolkit';
import { ChildRecords, withTime } from '../core/child-records';
import { PastRecords } from '../core/past-records';
import { nameRefusal } from '../core/shown-children';
import type { Condition, ConditionNote, Symptom } from '../model/condition';
import type { Severity } from '../model/severity';
import type { Treatment } from '../model/treatment';
import { loosePattern } from './loose-pattern';

declare module '../../shell/services' {
  interface Services {
    conditionRecords: ConditionRecords;
  }
}

type Needs = RecordNeeds & Pick<Services, 'recordSender' | 'requests' | 'serviceClock'>;

/** Fields of a new condition, as the service needs them. */
export interface NewCondition {
  /** empty if the patient doesn't know the name */
  name: string;
  severity: Severity;
  startDate: string;
  symptoms: { name: string; isActive?: true }[];
  treatments: { name: string; isActive: true }[];
  notes?: [];
}

interface Created {
  condition: Condition;
  treatment: Treatment;
}

/** Regular expression for a search, in the form that the service needs. */
interface TextFilter {
  $regex: string;
  $options: string;
}

/** Describes a change that a patient makes to a condition: renaming it, marking it as ended or deleting it. Each of
 *  these also changes the treatment that belongs to the condition. */
export interface ConditionChange {
  /** the condition after the change */
  condition: Condition;
  isRemoved?: boolean;
  /** Sends the change at the first call. Later calls return the same promise and send nothing. If the change is a new
   *  name, nothing is sent at all: `rename` has already sent the name before it reports the change. */
  send(server: RestServices): Promise<unknown>;
}

interface ConditionEvents {
  changing: ConditionChange;
  /** Event after a condition was added. `treatment`: the treatment that the service creates with each condition. It is
   *  missing if the service's reply was lost. */
  created: { condition: Condition; treatment?: Treatment };
}

const withName = <Item extends { name: string }>(item: Item, change: (text: string) => string): Item => ({
  ...item,
  name: change(item.name),
});

const mapTexts = (condition: Condition, change: (text: string) => string): Condition => ({
  ...withName(condition, change),
  symptoms: (condition.symptoms ?? []).map((symptom) => withName(symptom, change)),
});

/** Conditions of the person shown, with their symptoms and notes. Changes are optimistic updates with rollback. */
export class ConditionRecords extends RawService<ConditionEvents> {
  readonly active: PersonRecords<Condition>;
  readonly past: PastRecords<Condition>;
  readonly symptoms: ChildRecords<Condition, Symptom>;
  readonly notes: ChildRecords<Condition, ConditionNote>;

  constructor(private readonly services: Needs) {
    super();
    this.active = new PersonRecords<Condition>(services, {
      key: 'activeConditions',
      partOf: 'allConditions',
      mapTexts,
    });
    this.past = new PastRecords<Condition>(services, {
      key: 'oldConditions',
      partOf: 'allConditions',
      service: () => services.server.condition,
      select: PAST_CONDITION_FIELDS,
      filterOf: (text) => this.prepareOldEntitiesFilter({ $regex: loosePattern(text), $options: 'i' }),
      mapTexts,
    });
    this.symptoms = new ChildRecords(services, this.active, ({ symptom }) => symptom, {
      readParents: (_id, server) => readActive(server),
      read: ({ symptoms }) => symptoms,
      write: (condition, symptoms) => ({ ...condition, symptoms }),
      decode: (symptom) => this.active.decode({ symptoms: [symptom] } as Condition).symptoms[0]!,
      isSame: (symptom, wanted) => symptom.isActive && symptom.name === wanted.name,
      refusal: (symptoms, { name = '' }) => nameRefusal(symptoms, name, 'symptom'),
    });
    this.notes = new ChildRecords(services, this.active, ({ note }) => note, {
      readParents: (_id, server) => readActive(server),
      read: ({ notes }) => notes,
      write: (condition, notes) => ({ ...condition, notes }),
      decode: (note) => note,
      isSame: (note, wanted) => note.text === wanted.text,
    });
  }

  find(id: string | undefined): Condition | undefined {
    return id ? (this.active.find(id) ?? this.past.find(id)) : undefined;
  }

  /** Returns the filter for a search in past conditions. */
  prepareOldEntitiesFilter(text: TextFilter): Filter {
    // The list shows a condition without a name as "unknown condition". Patients may search for these words, so the
    // search then also finds the conditions without a name.
    const isUnnamed = new RegExp(text.$regex, text.$options).test(texts.unknownConditionLower);
    return { $or: [{ name: text }, { 'symptoms.name': text }, ...(isUnnamed ? [{ name: '' }] : [])] };
  }

  /** `seen`: conditions that existed when the patient began to enter the new one */
  async create(condition: NewCondition, seen: readonly Condition[] = [...this.active.items]): Promise<Condition> {
    const { recordSender, requests } = this.services;
    const { startDate, ...what } = condition;
    const isNamedSo = ({ name }: Condition) => name.toLowerCase() === condition.name.toLowerCase();
    const isNews = ({ _id }: Condition) => !seen.some((one) => one._id === _id);
    let treatment: Treatment | undefined;
    const added = await this.active.add((server) =>
      recordSender.addToList({
        what: [server.person, what],
        // `addToList` recognizes a second attempt from the same form by this array object, and then doesn't add the
        // condition twice. So each opened form must pass an array of its own, even if the contents are the same.
        form: seen,
        fixed: [what, new Date(startDate).toDateString()],
        known: async () => {
          const stored = await this.active.readNow(server, readActive);
          // Rejects if another device has added the same condition in the meantime.
          if (condition.name && stored.some((one) => isNews(one) && isNamedSo(one)))
            throw conflictError(texts.alreadyInList);
          return stored;
        },
        send: async () => {
          const reply = await requests.postJSON<Created>('createFullCondition', condition, { person: server.person });
          treatment = reply.treatment;
          return reply.condition;
        },
        read: () => readActive(server),
        // If the service's reply to the new condition was lost, this finds out whether one of the stored conditions is
        // the new one. The name alone isn't enough for this, because several conditions may have no name.
        isWanted: ({ name, severity, symptoms = [] }) =>
          getDecodedValue(name) === condition.name &&
          severity === condition.severity &&
          condition.symptoms.every((symptom) => symptoms.some((one) => getDecodedValue(one.name) === symptom.name)),
      }),
    );
    this.trigger('created', { condition: added, treatment });
    return added;
  }

  async rename(id: string, name: string): Promise<void> {
    await this.#change(id, { name }, { name, dateUpdated: this.#now });
    const condition = this.find(id);
    if (condition) this.trigger('changing', { condition, send: async () => {} });
  }

  async setSeverity(id: string, severity: Severity): Promise<void> {
    const change = { severity, dateUpdated: this.#now };
    await this.#change(id, change, change);
  }

  /** Marks a condition as ended on this date, and moves it to the list of past conditions. */
  async complete(condition: Condition, date: Date): Promise<void> {
    const end = { isActive: false, dateUpdated: this.#now, dateCompleted: date.toISOString() };
    const send = once((server) => server.condition.updateOne(condition._id, end));
    this.trigger('changing', { condition: { ...condition, ...end }, send });
    const toPast = this.past.lists.map((list) =>
      list.change({ send, show: (items) => [...items.filter(isOther(condition)), { ...condition, ...end }] }),
    );
    await Promise.all([this.active.remove(condition._id, send), ...toPast]);
  }

  async remove(condition: Condition): Promise<void> {
    const { _id, isActive } = condition;
    const send = once((server) => server.condition.deleteOne(_id));
    this.trigger('changing', { condition, isRemoved: true, send });
    const lists = isActive ? [this.active] : this.past.lists;
    await Promise.all(lists.map((list) => list.remove(_id, send)));
  }

  get #now(): string {
    return this.services.serviceClock.now().toISOString();
  }

  async #change(id: string, sent: Partial<Condition>, shown: Partial<Condition>): Promise<void> {
    await this.active.changeOne(
      id,
      (server) => server.condition.updateOne(id, sent),
      (condition) => ({ ...condition, ...shown }),
      withTime,
    );
  }
}

const readActive = ({ condition }: RestServices) => condition.getWhere({ isActive: true });

/** Returns a function that sends the request only once, although several lists call it. */
function once<Reply>(send: (server: RestServices) => Promise<Reply>): (server: RestServices) => Promise<Reply> {
  let reply: Promise<Reply> | undefined;
  return (server) => {
    reply ??= send(server);
    return reply;
  };
}

const isOther =
  ({ _id }: Condition) =>
  (other: Condition) =>
    other._id !== _id;
