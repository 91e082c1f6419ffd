import decoder from '../../../node_modules/@cornerstonejs/dicom-image-loader/dist/esm/decodeImageFrameWorker.js?worker&url';
import { MissingFileError } from '../../shell/helpers/missing-file';
import { isDenied } from '../../shell/requests/request-error';
import type { ImageSurface, SurfaceFiles } from './image-surface';
import type { ImageGroup, ViewedFile } from './model/image-groups';
import { PictureSurface } from './pictures/picture-surface';
import { FileUnreadable, type ServiceFiles } from './service-files';

interface Progress {
  /** What the service has drawn, to look at until the picture itself is there. */
  onPreview(picture: Blob): void;
  onProgress(part: number): void;
  onArrived(count: number): void;
}

export type OpenSurface = (element: HTMLElement, group: ImageGroup, progress: Progress) => Promise<ImageSurface>;

/** The imaging library waits for ever for a decoder whose file didn't arrive. So that comes first: then the browser has it. */
async function loadLibrary() {
  const reply = await fetch(decoder);
  if (!reply.ok) throw new MissingFileError(`${decoder}: ${reply.status}`);
  await reply.arrayBuffer();
  return import('./medical/medical-surface');
}

/** Only medical pictures need the imaging library, which is large: their first file travels beside it. */
export function surfacesFor(service: ServiceFiles): OpenSurface {
  /** A group that is shown again, or in two viewports, doesn't travel again. */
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
    // Over a slow connection the library alone takes a while. Without a preview the user just waits.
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
    // The service knows more kinds. The file itself has arrived: what it refuses is to draw it.
    const read = (index: number) =>
      service.readPreview(images[index]!).catch((error) => {
        throw isDenied(error) ? new FileUnreadable() : error;
      });
    ground.replaceChildren();
    return new PictureSurface(ground, { ...files, read });
  };
}
