import type { Services } from '../../../shell/services';
import { previewImageView } from '../../views';
import { ImagePreviewViewModel } from './image-preview-view-model';

/** Resolves when the user wants to use these files, with the way out of the preview. Stays open when they turn back. */
export async function previewFiles(
  { viewService }: Pick<Services, 'viewService'>,
  files: File[],
  useText?: string,
): Promise<() => void> {
  const viewModel = new ImagePreviewViewModel(files, useText);
  viewService.navigateToView(previewImageView, viewModel);
  await viewModel.showPreview();
  return () => void viewService.leave(viewModel);
}
