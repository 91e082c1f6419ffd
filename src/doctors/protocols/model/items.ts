import type { InstalledProtocol, ProtocolItem } from './installed-protocol';

type Items = readonly ProtocolItem[];

/** Returns the items without those that have one of these ids. */
export const removeItem = (items: Items, ids: readonly string[] = []): ProtocolItem[] =>
  items.filter(({ id }) => !id || !ids.includes(id));

/** Returns a person's items after new ones were added. An item of the type "remove" deletes earlier items, but never
 *  those added together with it. */
export function getClientItems(existing: Items = [], added: Items): ProtocolItem[] {
  const removed = added.flatMap(({ type, items }) => (type === 'remove' ? (items ?? []) : []));
  return withItems(
    removeItem(existing, removed),
    added.filter(({ type }) => type !== 'remove'),
  );
}

/** Returns `existing` with the items of `added`. Leaves out items that `existing` already has, because the list may
 *  have been read from the server after these items were stored there. */
export function withItems(existing: Items = [], added: Items): ProtocolItem[] {
  const known = new Set(existing.map(({ id }) => id).filter(Boolean));
  return [...existing, ...added.filter(({ id }) => !known.has(id))];
}

/** Returns the unread notifications of a component. Without `componentId`, returns those of the protocol as a whole. */
export const unreadNotifications = ({ serverItems = [] }: InstalledProtocol, componentId?: string): ProtocolItem[] =>
  serverItems.filter((item) => isUnread(item) && item.componentId === componentId);

export const isUnread = ({ type, unread }: ProtocolItem): boolean => type === 'notification' && Boolean(unread);

/** Replaces items by their newer versions. */
export const exchange = (items: Items = [], newer: Items): ProtocolItem[] =>
  items.map((item) => newer.find(({ id }) => id && id === item.id) ?? item);
