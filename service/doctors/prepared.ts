/** Connections for which the patient has only looked at the way to a doctor. Until they write or pay, the doctor learns
 *  nothing and no list has them. */
const prepared = new WeakSet<object>();

export const isPrepared = (share: object): boolean => prepared.has(share);

export const prepare = (share: object): void => void prepared.add(share);

/** The doctor hears of the patient. */
export const begin = (share: object): void => void prepared.delete(share);
