import type { Services } from '../shell/services';

export function registerDocuments({ cacheService, featureParts, payloadTypes }: Services): void {
  featureParts.add('documents', { load: async () => (await import('./services')).createDocumentServices });
  // Pictures that the user has sent from a computer, to the documents or into a conversation.
  payloadTypes.register('imageDesktopUpload', {
    process(payload) {
      cacheService.invalidate('images');
      return payload.shareId ? payloadTypes.get('message')?.process?.(payload) : undefined;
    },
  });
}
