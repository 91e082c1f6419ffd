import { texts } from '../../../localization';
import { RequestError } from '../../../shell/requests/request-error';
import type { Services } from '../../../shell/services';
import type { ImageRecord } from '../../model/image-record';
import { imageView } from '../../views';
import { getImageWebLocation, handOverToViewer } from '../hand-over';
import type { ImageBindingService } from '../image-binding-service';
import type { ImageActionId } from './image-actions';
import { ImageViewModel, type ImageViewOptions } from './image-view-model';

/** Module of conversations, as far as it is used here. In a clinic's edition, a script may replace the module with one
 *  that has no `askForImage`. */
interface AskForImage {
  askForImage?(image: ImageRecord): void;
}

export const isMissing = (error: unknown): boolean => error instanceof RequestError && error.status === 404;

/** Turns "not found" into `undefined`, and rethrows other errors. A message can still link to a document that was
 *  deleted. */
const missing = (error: unknown): undefined => {
  if (!isMissing(error)) throw error;
};

/** Opens the view of one document and does what the user chooses there. */
export class ImageView {
  /** view model of the document that was opened last */
  viewModel?: ImageViewModel;
  readonly getImageWebLocation = getImageWebLocation;
  readonly #actions: Record<ImageActionId, (image: ImageRecord) => void> = {
    View: (image) => handOverToViewer(this.services, image),
    Edit: (image) => this.parent.navigateToImageDetails(image),
    Delete: (image) => void this.parent.deleteImage(image),
    EditPdf: () => this.viewModel?.loadEditPdf(),
    Ask: (image) => (this.services.moduleService.getModuleByName('messages') as AskForImage).askForImage?.(image),
  };

  constructor(
    private readonly services: Services,
    private readonly parent: ImageBindingService,
  ) {}

  load(id: string, options?: ImageViewOptions): void {
    const viewModel = new ImageViewModel(this.services, options);
    this.viewModel = viewModel;
    viewModel.bind('imageAction', ({ action, image }) => this.#actions[action]?.(image));
    viewModel.bind('downloadImageEvent', ({ image }) => this.parent.downloadImage(image));
    viewModel.bind('readAgain', () => this.#show(viewModel, id));
    this.services.viewService.navigateToView(imageView, viewModel);
    this.#show(viewModel, id);
  }

  #show(viewModel: ImageViewModel, id: string): void {
    const { dialogs, viewService } = this.services;
    viewModel.problem = '';
    viewService.showLoading(imageView, this.#read(viewModel, id), 'general', (error) => {
      viewModel.problem =
        error instanceof RequestError || typeof error === 'string' ? String(error) : texts.generalError;
      // The screen already says that the document is gone, and another try wouldn't help. So no dialog opens.
      if (error === texts.imageNotFound) return;
      if (viewService.isBound(imageView) && this.viewModel === viewModel) return dialogs.showMessage(error);
    });
  }

  async #read(viewModel: ImageViewModel, id: string): Promise<void> {
    const { imageService, server } = this.services;
    const listed = (await imageService.getImages()).find(({ _id }) => _id === id);
    const record = listed ?? (await imageService.readImage(id, server).catch(missing));
    if (!record) throw texts.imageNotFound;
    viewModel.setImage(record);
    if (!viewModel.isPhotoImage) return;
    // Shows the thumbnail until the picture has loaded, because thumbnails are usually cached. An error is ignored: the
    // user then waits without a thumbnail.
    imageService.getImageThumbnailDataUri(record).then(
      (small) => {
        viewModel.previewSrc = small;
      },
      () => {},
    );
    try {
      viewModel.loadImage(await imageService.getImageDataUri(record, server));
    } catch (error) {
      if (!isMissing(error)) throw error;
      // The document exists, but the service has no picture of it.
      viewModel.onUnreadable();
    }
  }
}
