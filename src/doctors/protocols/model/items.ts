import type { InstalledProtocol, ProtocolItem } from './installed-protocol';

type Items = readonly ProtocolItem[];

/** Without the records that have one of these ids. */
export const removeItem = (items: Items, ids: readonly string[] = []): ProtocolItem[] =>
  items.filter(({ id }) => !id || !ids.includes(id));

/** What a person has recorded after a batch of new items. Those of type "remove" take earlier ones away, never one of
 *  their own batch. */
export function getClientItems(existing: Items = [], added: Items): ProtocolItem[] {
  const removed = added.flatMap(({ type, items }) => (type === 'remove' ? (items ?? []) : []));
  return withItems(
    removeItem(existing, removed),
    added.filter(({ type }) => type !== 'remove'),
  );
}

/** A list that was just read may hold what is added. */
export function withItems(existing: Items = [], added: Items): ProtocolItem[] {
  const known = new Set(existing.map(({ id }) => id).filter(Boolean));
  return [...existing, ...added.filter(({ id }) => !known.has(id))];
}

/** News of one component, or of the protocol as a whole. */
export const unreadNotifications = ({ serverItems = [] }: InstalledProtocol, componentId?: string): ProtocolItem[] =>
  serverItems.filter((item) => isUnread(item) && item.componentId === componentId);

export const isUnread = ({ type, unread }: ProtocolItem): boolean => type === 'notification' && Boolean(unread);

/** The items with newer states of some of them. */
export const exchange = (items: Items = [], newer: Items): ProtocolItem[] =>
  items.map((item) => newer.find(({ id }) => id && id === item.id) ?? item);
