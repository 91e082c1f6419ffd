export interface Avatar {
  /** "unseen": not loaded before it comes near the visible part of the page */
  state: 'unseen' | 'loading' | 'nobody' | 'picture';
  src?: string;
}

const ADDRESS = /^(data:|https?:)/;
/** Shortest data address that can be a picture: a server without a picture sends an almost empty one. */
const SHORTEST_PICTURE = 40;

/** Returns the avatar for an address or for no value. Returns undefined for an id, whose picture has to be loaded. */
export function avatarOfAddress(value?: string | null): Avatar | undefined {
  if (!value) return { state: 'nobody' };
  if (ADDRESS.test(value)) return { state: 'picture', src: value };
}

/** Returns the avatar for a loaded picture. Almost empty data means that there is none, except for ids with a hyphen:
 *  these belong to people who have uploaded a picture. */
export function avatarOfData(id: string, dataUri: string): Avatar {
  if (dataUri.length < SHORTEST_PICTURE && !id.includes('-')) return { state: 'nobody' };
  return { state: 'picture', src: dataUri === 'data:' ? undefined : dataUri };
}
