// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { RequestError } from '../../shell/requests/request-error';
import { type OpenSurface, surfacesFor } from './open-surface';
import { FileUnreadable, type ServiceFiles } from './service-files';

const progress = { onPreview() {}, onProgress() {}, onArrived() {} };
/**
 * The file is marked as medical, so opening takes the path through the decoder and the imaging
 * library.
 */
const open = (openSurface: OpenSurface) =>
  openSurface(document.body, { name: '', images: [{ id: '1', name: 'scan', isDicom: true }] } as never, progress);

test('the imaging library starts only with its decoder: after a lost line the next try opens the picture', async () => {
  // The mock factory runs when the module is imported, so its calls show whether the library was
  // started.
  const start = vi.fn(() => ({
    MedicalSurface: class {
      show = async () => {};
    },
  }));
  vi.doMock('./medical/medical-surface', start);
  const lost = new TypeError('Failed to fetch');
  // The decoder's download fails once and then succeeds, as after a short loss of the connection.
  vi.stubGlobal('fetch', vi.fn().mockRejectedValueOnce(lost).mockResolvedValue(new Response('')));
  const service = { read: async () => new Blob(), readPreview: async () => new Blob() } as unknown as ServiceFiles;
  const openSurface = surfacesFor(service);

  await expect(open(openSurface)).rejects.toBe(lost);
  expect(start).not.toHaveBeenCalled();
  // Reuses the same `openSurface`, which shows that the failed download isn't remembered.
  await open(openSurface);
  expect(start).toHaveBeenCalledOnce();
});

// A 404 means that the service can't draw the file either, so it counts as unreadable. A 429 says
// nothing about the file, so that error must come through unchanged.
test.each([
  [404, FileUnreadable],
  [429, RequestError],
])('a scan that only the service can draw, when that answers %i', async (status, problem) => {
  // Forgets the module that the previous test imported, so that the import gets the mock below.
  vi.resetModules();
  vi.doMock('./medical/medical-surface', () => ({
    MedicalSurface: class {
      /**
       * This rejection makes `surfacesFor` dispose the medical surface and fall back to previews
       * from the service.
       */
      show = () => Promise.reject(new FileUnreadable());
      dispose() {}
    },
  }));
  vi.stubGlobal('fetch', async () => new Response(''));
  const readPreview = () => Promise.reject(RequestError.of({ status }));
  // Opening succeeds even though each preview fails, because the fallback surface reports the
  // error when it is shown.
  const surface = await open(surfacesFor({ read: async () => new Blob(), readPreview } as unknown as ServiceFiles));
  await expect(surface.show(0)).rejects.toBeInstanceOf(problem);
});
