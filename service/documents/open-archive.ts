import { unzipSync } from 'fflate';

/** Larger archives would fill the memory when they are opened. */
const MOST_UNPACKED = 1024 ** 3;

export interface ArchivedFile {
  name: string;
  content: Uint8Array;
}

export function openArchive(archive: Uint8Array): ArchivedFile[] {
  let size = 0;
  const isWanted = ({ name, originalSize }: { name: string; originalSize: number }) => {
    size += originalSize;
    if (size > MOST_UNPACKED) throw new Error('The archive is too large to open.');
    return !name.endsWith('/');
  };
  return Object.entries(unzipSync(archive, { filter: isWanted })).map(([name, content]) => ({ name, content }));
}
