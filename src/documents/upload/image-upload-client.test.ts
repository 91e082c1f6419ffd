/*
 * Checks how a failed upload is explained to the user, and how a photo whose answer was lost is
 * found again among the stored records. The name alone isn't enough for that, so the contents are
 * compared too.
 */
import { expect, test, vi } from 'vitest';
import { texts } from '../../localization';
import { english } from '../../localization/texts/english';
import { fakeServices } from '../../shell/fake-services';
import { RequestError } from '../../shell/requests/request-error';
import { ImageUploadClient } from './image-upload-client';

test.each([
  [0, 'offlineModeMessage'],
  [400, 'selectValidImageFiles'],
  [401, 'sessionExpiredError'],
  [500, 'imageErrorMessage'],
] as const)('an upload that ends with %i says what the patient can do', async (status, text) => {
  Object.assign(texts, english);
  const showMessage = vi.fn();
  const client = new ImageUploadClient(
    fakeServices({
      activeProfileService: { getId: () => 'me', isInFamily: async () => true },
      dialogs: { showMessage },
      loadingTool: { guardSlowSave: (work) => work },
      server: { person: 'me' },
      recordSender: { send: () => Promise.reject(RequestError.of({ status })) },
    }),
  );
  // The error is shown and also passed on, so a caller can stop without showing it a second time.
  await expect(client.saveRawImageData(new File(['…'], 'arm.jpg'))).rejects.toBeDefined();
  expect(showMessage).toHaveBeenCalledExactlyOnceWith(texts[text]);
});

test('after a lost answer another photo with the same name is no match, nor is what can not be read, nor a disc', async () => {
  const record = (_id: string, name = 'image.jpg') => ({ _id, images: [{ _id: 'f', name }] });
  const getWhere = vi.fn();
  // The second part of the path serves as the file's content, so the record "red" downloads as
  // "red" and matches the uploaded photo.
  const ajax = vi.fn(async (path: string) => new Blob([path.split('/')[1]!]));
  const client = new ImageUploadClient(
    fakeServices({
      imageFileUpload: { getUploadData: () => new FormData() },
      loadingTool: { guardSlowSave: (work) => work },
      recordSender: { send: ({ find }) => find([] as never, new Set()) as never },
      requests: { ajax: ajax as never },
      server: { person: 'me', image: { getWhere } as never },
    }),
  );
  // The fake sender calls `find` at once, as if the answer had been lost, and its result becomes
  // that of the upload.
  const find = (name: string, ...stored: unknown[]) => {
    getWhere.mockResolvedValueOnce(stored);
    return client.saveUploadImages({ files: [new File(['red'], name)] });
  };
  expect(await find('image.jpg', record('green'), record('red'))).toEqual([record('red')]);
  expect(await find('image.jpg', record('green'))).toBeUndefined();
  // A download that times out means no match, not a failure of the search.
  ajax.mockRejectedValueOnce(RequestError.of({ status: 0, isTimeout: true }));
  expect(await find('image.jpg', record('red'))).toBeUndefined();
  // The archive is stored under other file names, so even equal content yields no match.
  expect(await find('ct.zip', record('red', 'DICOM/IM1'))).toBeUndefined();
});
