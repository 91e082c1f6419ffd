/** Connections that stay hidden from lists and from the doctor until the patient writes or pays. */
const prepared = new WeakSet<object>();

export const isPrepared = (share: object): boolean => prepared.has(share);

export const prepare = (share: object): void => void prepared.add(share);

/** Turns a prepared connection into a real one, of which the doctor knows. */
export const begin = (share: object): void => void prepared.delete(share);
