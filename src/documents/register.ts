import type { Services } from '../shell/services';
import { LatePictures } from './late-pictures';
import { registerDocumentScreens } from './screens/register';
import { desktopUploadView, previewImageView } from './views';

export function registerDocuments(services: Services): void {
  const { appState, featureParts, payloadTypes, reports, viewService } = services;
  featureParts.add('documents', { load: async () => (await import('./services')).createDocumentServices });
  services.pictures = new LatePictures(services);
  viewService.registerViews([previewImageView, desktopUploadView]);
  registerDocumentScreens(services);

  const refresh = async (force?: boolean) => {
    await featureParts.ready('documents');
    await services.imageService.refreshImages(force);
  };
  // Notification that the user has uploaded pictures from a computer, to the documents or into a conversation.
  payloadTypes.register('imageDesktopUpload', {
    process(payload) {
      refresh(true).catch((error) => reports.trackError(error));
      return payload.shareId ? payloadTypes.get('message')?.process?.(payload) : undefined;
    },
  });

  // Reads the documents again when the application returns, because doctors and other devices may have added some.
  let wasAway = false;
  appState.bind('paused', () => {
    wasAway = true;
  });
  appState.bind('running', () => {
    if (wasAway) refresh().catch((error) => reports.trackError(error));
    wasAway = false;
  });
}
