import { segment } from '../../shell/requests/rest-path';
import type { ImageRecord } from './image-record';

const NO_NAME = 'noname.ext';

/** File names come from others. Ordinary ones stay as they are; none leads the request to another address. */
const pathOfName = (name: string): string =>
  name
    .split('/')
    .map((part) => (part === '' || part === '.' || part === '..' ? `/${NO_NAME}` : segment(part)))
    .join('');

/** Where the file that stands for a document is read; below the API root. */
export function filePath({ _id, images, thumbnailId }: ImageRecord, isThumbnail = false): string {
  const [first] = images ?? [];
  if (!first) throw new Error('A document without files has nothing to show');
  const file = images.find((entry) => entry._id === thumbnailId) ?? first;
  const name = file.name.slice(file.name.lastIndexOf('/') + 1);
  const path = `imageFile${segment(_id)}${segment(thumbnailId || first._id)}${pathOfName(name)}`;
  if (isThumbnail) return `${path}/thumbnail`;
  // Only medical pictures have no ending, or this one: the server draws them.
  return /^[^.]*$|\.dcm$/.test(name) ? `${path}/dcmimg` : path;
}

/** The whole address says whose file it is: it opens outside the application. Empty without a file. */
export function downloadPath(record: ImageRecord | undefined, userId = '', privateKey = ''): string {
  const file = record?.images?.[0];
  if (!file) return '';
  return `downloadFile${segment(record._id)}${segment(file._id)}${pathOfName(file.name)}${segment(userId)}${segment(privateKey)}`;
}
