// Its own types can't be found from here.
declare module 'fflate' {
  interface Entry {
    name: string;
    originalSize: number;
  }
  export function unzipSync(
    bytes: Uint8Array,
    options: { filter: (entry: Entry) => boolean },
  ): Record<string, Uint8Array>;
  export function zipSync(files: Record<string, Uint8Array>): Uint8Array;
}
