import type { InstalledProtocol, ProtocolItem } from './installed-protocol';

type Items = readonly ProtocolItem[];

/** Returns the items without those that have one of these ids. */
export const removeItem = (items: Items, ids: readonly string[] = []): ProtocolItem[] =>
  items.filter(({ id }) => !id || !ids.includes(id));

/** Returns `existing` with the items of `added`. An item of the type "remove" isn't returned: it deletes the items of
 *  `existing` whose ids it contains. */
export function getClientItems(existing: Items = [], added: Items): ProtocolItem[] {
  const removed = added.flatMap(({ type, items }) => (type === 'remove' ? (items ?? []) : []));
  return withItems(
    removeItem(existing, removed),
    added.filter(({ type }) => type !== 'remove'),
  );
}

/** Returns `existing` with the items of `added`. Leaves out items whose id is in `existing` already: the server may
 *  have stored them before `existing` was read. */
export function withItems(existing: Items = [], added: Items): ProtocolItem[] {
  const known = new Set(existing.map(({ id }) => id).filter(Boolean));
  return [...existing, ...added.filter(({ id }) => !known.has(id))];
}

/** Returns the unread notifications of one component. Without `componentId`, returns only the unread notifications that
 *  belong to no component. */
export const unreadNotifications = ({ serverItems = [] }: InstalledProtocol, componentId?: string): ProtocolItem[] =>
  serverItems.filter((item) => isUnread(item) && item.componentId === componentId);

export const isUnread = ({ type, unread }: ProtocolItem): boolean => type === 'notification' && Boolean(unread);

/** Returns a copy of `items`, in which each item is replaced by the one in `newer` that has the same id. */
export const exchange = (items: Items = [], newer: Items): ProtocolItem[] =>
  items.map((item) => newer.find(({ id }) => id && id === item.id) ?? item);
