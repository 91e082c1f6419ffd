/** Connections that were only created to show the patient how to contact a doctor. Until the patient writes or pays,
 *  they are in no list, and the doctor doesn't know of them. */
const prepared = new WeakSet<object>();

export const isPrepared = (share: object): boolean => prepared.has(share);

export const prepare = (share: object): void => void prepared.add(share);

/** Turns a prepared connection into a real one, of which the doctor knows. */
export const begin = (share: object): void => void prepared.delete(share);
