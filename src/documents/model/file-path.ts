import type { ApiPath } from '../../shell/requests/operations';
import { operationPath, segment } from '../../shell/requests/rest-path';
import type { ImageFile, ImageRecord } from './image-record';

const NO_NAME = 'noname.ext';

/** Returns a file name as a part of an address. Other people choose file names, so parts like ".." are replaced: they
 *  could lead the request to another address. */
const pathOfName = (name: string): string =>
  name
    .split('/')
    .map((part) => (part === '' || part === '.' || part === '..' ? `/${NO_NAME}` : segment(part)))
    .join('');

/** Medical pictures have the extension "dcm", a number or none. Browsers can't draw them, but the server can. */
export const isMedicalFile = (path: string): boolean => /(^|\/)[^./]*$|\.(dcm|\d+)$/i.test(path);

/** Returns the path of the original file, below the API root. */
export const plainFilePath = (recordId: string, { _id, name }: ImageFile): `imageFile/${string}` =>
  `${operationPath('imageFile', recordId, _id)}${pathOfName(name.slice(name.lastIndexOf('/') + 1))}`;

/** Returns the path of the file that represents a document, below the API root. */
export function filePath({ _id, images, thumbnailId }: ImageRecord, isThumbnail = false): ApiPath {
  const [first] = images ?? [];
  if (!first) throw new Error('A document without files has nothing to show');
  const file = images.find((entry) => entry._id === thumbnailId) ?? first;
  const path = plainFilePath(_id, { _id: thumbnailId || first._id, name: file.name });
  if (isThumbnail) return `${path}/thumbnail`;
  return isMedicalFile(file.name) ? `${path}/dcmimg` : path;
}

/** Returns a download path with the user's private key, so that it also opens outside the application. */
export function downloadPath(record: ImageRecord | undefined, userId = '', privateKey = ''): ApiPath | '' {
  const file = record?.images?.[0];
  if (!file) return '';
  return `${operationPath('downloadFile', record._id, file._id)}${pathOfName(file.name)}${segment(userId)}${segment(privateKey)}`;
}
