import type { Services } from '../../../shell/services';
import { previewImageView } from '../../views';
import { ImagePreviewViewModel } from './image-preview-view-model';

/** Shows a preview of the files. Resolves when the user confirms them, with a function that closes the preview. Never
 *  settles if the user goes back. */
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
