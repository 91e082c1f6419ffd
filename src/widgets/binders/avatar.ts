export interface Avatar {
  /** In the state "unseen", the picture is loaded when it comes near the visible part of the page. */
  state: 'unseen' | 'loading' | 'nobody' | 'picture';
  src?: string;
}

const ADDRESS = /^(data:|https?:)/;
/** Shortest length of a data address that can contain a picture. If there is no picture, the server sends almost empty
 *  data. */
const SHORTEST_PICTURE = 40;

/** Returns the avatar for an address or for no value. Returns undefined for an id, whose picture has to be loaded. */
export function avatarOfAddress(value?: string | null): Avatar | undefined {
  if (!value) return { state: 'nobody' };
  if (ADDRESS.test(value)) return { state: 'picture', src: value };
}

export function avatarOfData(id: string, dataUri: string): Avatar {
  // Very short data still counts as a picture if the id has a hyphen, because only uploaded pictures have such ids.
  if (dataUri.length < SHORTEST_PICTURE && !id.includes('-')) return { state: 'nobody' };
  return { state: 'picture', src: dataUri === 'data:' ? undefined : dataUri };
}
