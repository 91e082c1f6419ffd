import { unzipSync } from 'fflate';

/** Limit for the unpacked size in bytes, because the files of an archive are kept in memory. */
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
