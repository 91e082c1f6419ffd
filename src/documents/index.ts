import type { Services } from '../shell/services';

export type { ImageDisplayInfo } from './model/image-display-info';
export type { ImageFile, ImageRecord } from './model/image-record';
export type { PdfBoxes, PdfElement, Stroke } from './model/pdf-boxes';

export function registerDocuments({ cacheService, payloadTypes }: Services): void {
  // Pictures that the user has sent from a computer, to the documents or into a conversation.
  payloadTypes.register('imageDesktopUpload', {
    process(payload) {
      cacheService.invalidate('images');
      return payload.shareId ? payloadTypes.get('message')?.process?.(payload) : undefined;
    },
  });
}
