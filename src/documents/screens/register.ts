/*
 * Makes documents reachable from the profile: the views are registered at once, while a press on a
 * row first waits for the documents part and then opens that row's category. A failure on the way
 * ends in a message.
 */
import { config } from '../../config';
import type { Services } from '../../shell/services';
import { imageDetailsView, imagesView, imageView } from '../views';
import { type DocumentCategory, textOf } from './document-category';
import { documentsIcon } from './list/icon';

/** Registers the screens of documents, and a row in the profile for each category. */
export function registerDocumentScreens(services: Services): void {
  const { dialogs, featureParts, navigation, profileRows, viewService } = services;
  viewService.registerViews([imagesView, imageView, imageDetailsView]);

  const open = async (category: DocumentCategory) => {
    try {
      await navigation.guardSlowPromise(featureParts.ready('documents'));
      // Read from `services` only after the wait, not destructured above, so a service assigned
      // during the wait is found.
      services.imageBindingService.navigateToImages(category);
    } catch (error) {
      void dialogs.showMessage(error);
    }
  };
  // The fraction keeps the configured order within one block of rows: the third category has index
  // 2 and gets 30.02.
  for (const [index, category] of config.featuresConfig.patientImagesCategories.entries())
    profileRows.push({
      name: category.name ? `images-${category.name}` : 'images',
      text: textOf(category.titleKey),
      icon: documentsIcon,
      category: category.name,
      group: 'person',
      order: 30 + index / 100,
      open: () => void open(category),
    });
}
