import { defineView } from '../shell/navigation/view-service';

export const previewImageView = defineView({
  viewId: 'previewImage',
  elementId: '#select-image-preview',
  screen: () => import('./upload/preview/ImagePreviewScreen.vue'),
  transition: 'slide:left',
});
