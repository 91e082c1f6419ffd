import type { ApiPath } from '../../shell/requests/operations';
import { operationPath, segment } from '../../shell/requests/rest-path';
import type { ImageFile, ImageRecord } from './image-record';

const NO_NAME = 'noname.ext';

/** File names come from others. Ordinary ones stay as they are; none leads the request to another address. */
const pathOfName = (name: string): string =>
  name
    .split('/')
    .map((part) => (part === '' || part === '.' || part === '..' ? `/${NO_NAME}` : segment(part)))
    .join('');

/** Machines name their pictures without an ending, with this one in any letters, or after a long number with points. Browsers
 *  can't show them; the server can draw them. */
export const isMedicalFile = (path: string): boolean => /(^|\/)[^./]*$|\.(dcm|\d+)$/i.test(path);

/** Where a file is read as it is; below the API root. */
export const plainFilePath = (recordId: string, { _id, name }: ImageFile): `imageFile/${string}` =>
  `${operationPath('imageFile', recordId, _id)}${pathOfName(name.slice(name.lastIndexOf('/') + 1))}`;

/** Where the file that stands for a document is read; below the API root. */
export function filePath({ _id, images, thumbnailId }: ImageRecord, isThumbnail = false): ApiPath {
  const [first] = images ?? [];
  if (!first) throw new Error('A document without files has nothing to show');
  const file = images.find((entry) => entry._id === thumbnailId) ?? first;
  const path = plainFilePath(_id, { _id: thumbnailId || first._id, name: file.name });
  if (isThumbnail) return `${path}/thumbnail`;
  return isMedicalFile(file.name) ? `${path}/dcmimg` : path;
}

/** The whole address says whose file it is: it opens outside the application. Empty without a file. */
export function downloadPath(record: ImageRecord | undefined, userId = '', privateKey = ''): ApiPath | '' {
  const file = record?.images?.[0];
  if (!file) return '';
  return `${operationPath('downloadFile', record._id, file._id)}${pathOfName(file.name)}${segment(userId)}${segment(privateKey)}`;
}
