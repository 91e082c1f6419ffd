export interface Avatar {
  /** "unseen": it is asked for once it comes near what is in sight */
  state: 'unseen' | 'loading' | 'nobody' | 'picture';
  src?: string;
}

const ADDRESS = /^(data:|https?:)/;
/** A server without a picture answers with next to nothing. */
const SHORTEST_PICTURE = 40;

/** What stands for an address itself; an id has to be looked up. */
export function avatarOfAddress(value?: string | null): Avatar | undefined {
  if (!value) return { state: 'nobody' };
  if (ADDRESS.test(value)) return { state: 'picture', src: value };
}

/** The ids of people who uploaded a picture hold a hyphen. */
export function avatarOfData(id: string, dataUri: string): Avatar {
  if (dataUri.length < SHORTEST_PICTURE && !id.includes('-')) return { state: 'nobody' };
  return { state: 'picture', src: dataUri === 'data:' ? undefined : dataUri };
}
