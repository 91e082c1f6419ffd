/*
 * Checks the paths for showing and downloading a document's files, above all for names with
 * folders, dots or characters that need escaping.
 */
import { expect, test } from 'vitest';
import { downloadPath, filePath } from './file-path';
import type { ImageRecord } from './image-record';

const documentOf = (...names: string[]): ImageRecord => ({
  _id: 'd1',
  date: '2026-03-02T10:00:00Z',
  images: names.map((name, index) => ({ _id: `f${index + 1}`, name })),
});

// Only the part after the last slash counts here: "../../user-data" becomes "user-data", which has
// no extension and so gets "/dcmimg". From "a/.." only ".." is left, which is replaced. A
// backslash separates nothing and is just escaped.
test.each([
  ['knee.jpg', 'knee.jpg'],
  ['CT head/slice 1.dcm', 'slice 1.dcm/dcmimg'],
  ['IM0001', 'IM0001/dcmimg'],
  ['IM0001.DCM', 'IM0001.DCM/dcmimg'],
  ['MR.1.2.840.11', 'MR.1.2.840.11/dcmimg'],
  ['Рентген 50%?.png', 'Рентген 50%25%3F.png'],
  ['../../user-data', 'user-data/dcmimg'],
  ['a/..', 'noname.ext'],
  ['..\\user-data.jpg', '..%5Cuser-data.jpg'],
])('the file "%s" is read as "%s"', (name, expected) => {
  expect(filePath(documentOf(name))).toBe(`imageFile/d1/f1/${expected}`);
});

test('the thumbnail can be that of another file', () => {
  const scan = { ...documentOf('1.jpg', '2.jpg', 'pages/3.jpg'), thumbnailId: 'f3' };
  expect(filePath(scan, true)).toBe('imageFile/d1/f3/3.jpg/thumbnail');
  expect(() => filePath(documentOf(), true)).toThrow();
});

test('a download keeps the folders of its name, and leads nowhere else', () => {
  // Here each folder is kept and checked by itself, so only the ".." in the middle is replaced.
  expect(downloadPath(documentOf('scan/../page 1.pdf'), 'u1', 'key')).toBe(
    'downloadFile/d1/f1/scan/noname.ext/page 1.pdf/u1/key',
  );
  expect(downloadPath(documentOf(), 'u1', 'key')).toBe('');
});
