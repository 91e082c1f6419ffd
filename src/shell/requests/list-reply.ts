import { RequestError } from './request-error';

/** Whoever asked for a list can rely on one. An empty answer is an empty list; anything else in its place comes from a
 *  gateway, and taken for a list it would hide all that the patient has. */
export function listReply<Item>(reply: unknown): Item[] {
  const list = reply === undefined ? [] : reply;
  if (!Array.isArray(list)) throw RequestError.of({ status: 200 });
  return list;
}
