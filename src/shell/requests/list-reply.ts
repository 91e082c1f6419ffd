import { RequestError } from './request-error';

/** Returns the list in a reply. An empty reply counts as an empty list. */
export function listReply<Item>(reply: unknown): Item[] {
  const list = reply === undefined ? [] : reply;
  // Throws for any other reply, because an empty list would tell patients that they have no records.
  if (!Array.isArray(list)) throw RequestError.of({ status: 200 });
  return list;
}
