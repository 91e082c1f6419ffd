import type { Services } from '../shell/services';

export type { ImageDisplayInfo } from './model/image-display-info';
export type { ImageFile, ImageRecord } from './model/image-record';
export type { PdfBoxes, PdfElement, Stroke } from './model/pdf-boxes';

/** Notifications that `services.payloadTypes` hands to this feature. One with a `shareId` goes on to the messages. */
export type DocumentsPayloadType = 'imageDesktopUpload';

export function registerDocuments(_services: Services): void {
  // Nothing of it starts with the page.
}
