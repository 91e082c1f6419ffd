import { defineView } from '../shell/navigation/view-service';

export const previewImageView = defineView({
  viewId: 'previewImage',
  elementId: '#select-image-preview',
  screen: () => import('./upload/preview/ImagePreviewScreen.vue'),
  transition: 'slide:left',
});

export const desktopUploadView = defineView({
  viewId: 'desktopUpload',
  elementId: '#desktop-upload',
  screen: () => import('./desktop-upload/DesktopUploadScreen.vue'),
  transition: 'slide:left',
});
