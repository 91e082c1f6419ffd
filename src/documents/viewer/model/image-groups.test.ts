/*
 * Checks how a flat list of file paths becomes viewer groups, comparing each group as one line of
 * text.
 */
import { expect, test } from 'vitest';
import { groupImages } from './image-groups';

/**
 * A line reads "folder: files". Nothing stands before the colon for pictures and for medical files
 * without a folder.
 */
const groupsOf = (...names: string[]) =>
  groupImages({ images: names.map((name, index) => ({ _id: `f${index}`, name })) }).map(
    ({ name, images }) => `${name}: ${images.map((file) => file.name + (file.isDicom ? ' (medical)' : '')).join()}`,
  );

// Groups keep the order of their first file, so 4.dcm joins `b` although other files stand
// between. The full path decides: a/head and b/head stay apart.
test.each([
  [
    'the slices of a folder belong together, wherever they stand',
    ['a/b/1.dcm', 'a/b/2.dcm', 'c/3', 'x.jpg', 'a/b/4.dcm'],
    ['b: 1.dcm (medical),2.dcm (medical),4.dcm (medical)', 'c: 3 (medical)', ': x.jpg'],
  ],
  ['without a folder too', ['1.dcm', '2'], [': 1.dcm (medical),2 (medical)']],
  ['folders of one name are two series', ['a/head/1', 'b/head/1'], ['head: 1 (medical)', 'head: 1 (medical)']],
  ['a hospital’s disc has names in capitals', ['IM1.DCM', 'page.jpg'], [': IM1.DCM (medical)', ': page.jpg']],
])('%s', (_case, names, expected) => {
  expect(groupsOf(...names)).toEqual(expected);
});

test('a record without files has no groups', () => {
  expect(groupImages({})).toEqual([]);
});
