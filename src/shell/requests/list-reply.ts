import { RequestError } from './request-error';

/** Returns the list in a reply. An empty reply means an empty list. Any other reply comes from a gateway, so this
 *  throws. If such a reply counted as an empty list, it would hide all records of the patient. */
export function listReply<Item>(reply: unknown): Item[] {
  const list = reply === undefined ? [] : reply;
  if (!Array.isArray(list)) throw RequestError.of({ status: 200 });
  return list;
}
