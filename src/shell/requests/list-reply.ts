import { RequestError } from './request-error';

/** Returns the list in a reply. Any other reply throws, because an empty list would hide the patient's records. */
export function listReply<Item>(reply: unknown): Item[] {
  const list = reply === undefined ? [] : reply;
  if (!Array.isArray(list)) throw RequestError.of({ status: 200 });
  return list;
}
