/*
 * Defines the views for listing, showing, previewing and uploading documents, as plain settings
 * passed to `defineView`. Each one ties an id to the selector of a page element and to a function
 * that loads its screen.
 */
import { defineView } from '../shell/navigation/view-service';

export const previewImageView = defineView({
  viewId: 'previewImage',
  elementId: '#select-image-preview',
  // The import sits in a function, so the screen's module loads at the first call and not together
  // with these definitions.
  screen: () => import('./upload/preview/ImagePreviewScreen.vue'),
  transition: 'slide:left',
});

export const desktopUploadView = defineView({
  viewId: 'desktopUpload',
  elementId: '#desktop-upload',
  screen: () => import('./desktop-upload/DesktopUploadScreen.vue'),
  transition: 'slide:left',
});

export const imagesView = defineView({
  viewId: 'images',
  elementId: '#tabstrip-profile-view-images',
  screen: () => import('./screens/list/ImagesScreen.vue'),
  transition: 'slide:left',
  restsUnseen: true,
  hasTabStrip: true,
});

export const imageView = defineView({
  viewId: 'image',
  elementId: '#view-image',
  screen: () => import('./screens/document/ImageScreen.vue'),
  transition: 'slide:left',
});

export const imageDetailsView = defineView({
  viewId: 'imageDetails',
  elementId: '#image-details',
  screen: () => import('./screens/details/ImageDetailsScreen.vue'),
  transition: 'slide:left',
});
