import type { Services } from '../shell/services';

export function registerDocuments({ cacheService, payloadTypes }: Services): void {
  // Pictures that the user has sent from a computer, to the documents or into a conversation.
  payloadTypes.register('imageDesktopUpload', {
    process(payload) {
      cacheService.invalidate('images');
      return payload.shareId ? payloadTypes.get('message')?.process?.(payload) : undefined;
    },
  });
}
