import type { Services } from '../../../shell/services';
import { previewImageView } from '../../views';
import { ImagePreviewViewModel } from './image-preview-view-model';

/** Resolves when the user wants to use these files, with the way out of the preview. Stays open when they turn back. */
export async function previewFiles(
  { navigation, viewService }: Pick<Services, 'navigation' | 'viewService'>,
  files: File[],
  useText?: string,
): Promise<() => void> {
  const viewModel = new ImagePreviewViewModel(files, useText);
  viewService.navigateToView(previewImageView, viewModel);
  await viewModel.showPreview();
  return () => {
    // The user may have gone elsewhere during the upload.
    const isShown = viewService.isBound(previewImageView) && viewService.getCurrentViewModel() === viewModel;
    if (isShown) navigation.goBack(1);
  };
}
