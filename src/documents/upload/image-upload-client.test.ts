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
