// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { surfacesFor } from './open-surface';
import type { ServiceFiles } from './service-files';

test('the imaging library starts only with its decoder: after a lost line the next try opens the picture', async () => {
  const start = vi.fn(() => ({
    MedicalSurface: class {
      show = async () => {};
    },
  }));
  vi.doMock('./medical/medical-surface', start);
  const lost = new TypeError('Failed to fetch');
  vi.stubGlobal('fetch', vi.fn().mockRejectedValueOnce(lost).mockResolvedValue(new Response('')));
  const service = { read: async () => new Blob(), readPreview: async () => new Blob() } as unknown as ServiceFiles;
  const openSurface = surfacesFor(service);
  const progress = { onPreview() {}, onProgress() {}, onArrived() {} };
  const open = () =>
    openSurface(document.body, { name: '', images: [{ id: '1', name: 'scan', isDicom: true }] } as never, progress);

  await expect(open()).rejects.toBe(lost);
  expect(start).not.toHaveBeenCalled();
  await open();
  expect(start).toHaveBeenCalledOnce();
});
