import decoder from '../../../node_modules/@cornerstonejs/dicom-image-loader/dist/esm/decodeImageFrameWorker.js?worker&url';
import { MissingFileError } from '../../shell/helpers/missing-file';
import { isDenied } from '../../shell/requests/request-error';
import type { ImageSurface, SurfaceFiles } from './image-surface';
import type { ImageGroup, ViewedFile } from './model/image-groups';
import { PictureSurface } from './pictures/picture-surface';
import { FileUnreadable, type ServiceFiles } from './service-files';

interface Progress {
  /** Receives a preview from the service, to be shown until the picture itself has loaded. */
  onPreview(picture: Blob): void;
  onProgress(part: number): void;
  onArrived(count: number): void;
}

export type OpenSurface = (element: HTMLElement, group: ImageGroup, progress: Progress) => Promise<ImageSurface>;

/** Downloads the decoder first, because the imaging library would wait for ever if the decoder were missing. */
async function loadLibrary() {
  const reply = await fetch(decoder);
  if (!reply.ok) throw new MissingFileError(`${decoder}: ${reply.status}`);
  await reply.arrayBuffer();
  return import('./medical/medical-surface');
}

/** Returns a function that opens a surface: the object that draws the pictures of one group, such as the slices of one
 *  scan. The large imaging library is loaded only for medical pictures. */
export function surfacesFor(service: ServiceFiles): OpenSurface {
  /** Cache of each group's first file, for groups that are shown again or in two viewports. */
  const firstFiles = new Map<string, Promise<Blob>>();
  const readFirst = (file: ViewedFile, onProgress: Progress['onProgress']) => {
    const known = firstFiles.get(file.id);
    if (known) return known;
    const reading = service.read(file, onProgress);
    firstFiles.set(file.id, reading);
    reading.catch(() => firstFiles.delete(file.id));
    return reading;
  };

  return async (element, { images }, { onPreview, onProgress, onArrived }) => {
    const first = readFirst(images[0]!, onProgress);
    const files: SurfaceFiles = {
      ids: images.map(({ id }) => id),
      read: (index) => (index === 0 ? first : service.read(images[index]!)),
      onArrived,
    };
    const ground = document.createElement('div');
    ground.className = 'surface';
    if (!images[0]!.isDicom) {
      element.replaceChildren(ground);
      return new PictureSurface(ground, files);
    }
    // Loading the library takes long on a slow connection, so a preview is shown meanwhile. Errors are ignored: without
    // a preview the user only waits.
    service.readPreview(images[0]!).then(onPreview, () => undefined);
    const [{ MedicalSurface }] = await Promise.all([loadLibrary(), first]);
    element.replaceChildren(ground);
    const surface = new MedicalSurface(ground, files);
    try {
      await surface.show(0);
      return surface;
    } catch (error) {
      surface.dispose();
      if (!(error instanceof FileUnreadable)) throw error;
    }
    // The service may be able to draw a file that the library can't draw.
    const read = (index: number) =>
      service.readPreview(images[index]!).catch((error) => {
        throw isDenied(error) ? new FileUnreadable() : error;
      });
    ground.replaceChildren();
    return new PictureSurface(ground, { ...files, read });
  };
}
