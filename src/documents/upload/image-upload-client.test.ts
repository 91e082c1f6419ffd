import { zipSync } from 'fflate';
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
  await expect(client.saveRawImageData(new File(['…'], 'arm.jpg'))).rejects.toBeDefined();
  expect(showMessage).toHaveBeenCalledExactlyOnceWith(texts[text]);
});

const record = (_id: string, name: string, docType = 'file_image') => ({ _id, docType, images: [{ _id: 'f', name }] });
const manual = record('manual', 'manual.pdf', 'file_pdf');
const disc = zipSync({ 'DICOM/IM1': Buffer.from('red'), 'manual.pdf': Buffer.from('manual') });

test.each([
  ['photo', new File(['red'], 'image.jpg'), 'image.jpg', []],
  ['disc', new File([disc as BlobPart], 'disc.zip'), 'DICOM/IM1', [manual]],
])(
  'after a lost answer another %s with the same names is no match, nor is what can not be read',
  async (_, file, name, more) => {
    const [green, red] = [record('green', name), record('red', name)];
    const getWhere = vi.fn();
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
    const find = (...stored: unknown[]) => {
      getWhere.mockResolvedValueOnce(stored);
      return client.saveUploadImages({ files: [file] });
    };
    expect(await find(green, red, manual)).toEqual([red, ...more]);
    expect(await find(green, manual)).toBeUndefined();
    ajax.mockRejectedValueOnce(RequestError.of({ status: 0, isTimeout: true }));
    expect(await find(red)).toBeUndefined();
  },
);
