/*
 * Keeps the care protocols that each person has installed, together with the items that the
 * patient and the service add to them. A stored record holds only the protocol's key and the
 * items; `withMeta` joins it with the current definition when it is read. Functions that take an
 * id go through `installedWithId`, which refuses unknown ids, and then change the record in place.
 * Changes to items also move one of the person's dates.
 */
import type { InstalledProtocol } from '../../src/doctors';
import type { Fields } from '../entities/fields';
import { collection } from '../entities/kinds';
import { Refusal } from '../http/refusal';
import { changeTime, type Entity, newId, type Patient, type Person } from '../world';
import { protocols } from '.';

type Stored = Omit<InstalledProtocol, 'meta'>;
type Item = NonNullable<InstalledProtocol['serverItems']>[number];

const collectionOf = (person: Person) => collection(person, 'installedProtocol');
const storedOf = (person: Person) => collectionOf(person).records as unknown as Stored[];

/**
 * The given fields come first, so a script's request can't replace the id, date, type or unread
 * state set here.
 */
const news = (fields: object = {}): Item => ({
  ...fields,
  id: newId(),
  dateCreated: changeTime(),
  type: 'notification',
  unread: true,
});

export const protocolWithKey = (key: string) => {
  const protocol = protocols.find(({ entry }) => entry.key === key);
  if (!protocol) throw new Refusal(404, `There is no care protocol "${key}".`);
  return protocol;
};

/** Adds the care protocol's definition to an installed protocol. The definition isn't stored with each patient, so that
 *  a new version reaches all of them. */
export function withMeta(stored: Stored): InstalledProtocol {
  const { dateCreated: _created, dateUpdated: _updated, ...fields } = stored as Stored & Partial<Entity>;
  return { ...fields, meta: protocolWithKey(stored.protocolKey).meta };
}

export const installedProtocols = (person: Person): InstalledProtocol[] => storedOf(person).map(withMeta);

export function installedWithId(person: Person, id: string): Stored {
  const stored = storedOf(person).find(({ _id }) => _id === id);
  if (!stored) throw new Refusal(404, 'This app is not installed.');
  return stored;
}

/** Installs a care protocol with a first notification. If it is already installed, returns the existing one. */
export function installProtocol(person: Person, key: string, provider: Fields = {}): Stored {
  // Throws for an unknown key before anything is stored.
  protocolWithKey(key);
  const known = storedOf(person).find(({ protocolKey }) => protocolKey === key);
  const fields = { ...provider, protocolKey: key, clientItems: [], serverItems: [news()] };
  return known ?? (collectionOf(person).add(fields) as unknown as Stored);
}

export function removeProtocol(person: Person, key: string): void {
  const records = collectionOf(person);
  const installed = records.records.find(({ protocolKey }) => protocolKey === key);
  if (installed) records.remove(installed);
}

export function addItems(person: Person, id: string, items: Item[]): void {
  const stored = installedWithId(person, id);
  // An item of type `remove` is an instruction and isn't stored: its `items` lists the ids to
  // delete. With a and b stored, a `remove` for a and a new item c leave b and c. Only items
  // stored earlier are deleted, not those in the same call.
  const removed = items.flatMap(({ type, items: ids = [] }) => (type === 'remove' ? ids : []));
  const kept = (stored.clientItems ?? []).filter((item) => !removed.includes(item.id!));
  stored.clientItems = [...kept, ...items.filter(({ type }) => type !== 'remove')];
  person.moveDate('installedProtocols', changeTime());
}

/** Adds the notifications that a protocol's script asks for, and informs the patient's open pages. */
export function notify(patient: Patient, person: Person, id: string, requests: Item[]): void {
  const stored = installedWithId(person, id);
  stored.serverItems = [...(stored.serverItems ?? []), ...requests.map(({ data }) => news(data as object))];
  person.moveDate('serverProtocols', changeTime());
  patient.push({ type: 'protocolNotification' });
}

export const addedSince = (person: Person, time: string): Record<string, Item[]> =>
  Object.fromEntries(
    storedOf(person).flatMap(({ _id, serverItems = [] }) => {
      // The dates are compared as strings, and an item dated exactly `time` doesn't count as new.
      // An item without a date becomes '', which is never greater, so it is left out.
      const added = serverItems.filter(({ dateCreated = '' }) => dateCreated > time);
      // Protocols without new items are left out of the result, so it is empty when nothing was
      // added.
      return added.length ? [[_id, added]] : [];
    }),
  );
