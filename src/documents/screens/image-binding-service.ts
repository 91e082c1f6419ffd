/*
 * Routes a document to its screen, the video player or a download, and carries out editing and
 * deleting. The single `ImageView` calls back into this service for the actions chosen in an open
 * document. In return, editing and deleting use its `viewModel`, the document opened last, to
 * refresh or leave that view.
 */
import { markRaw } from 'vue';
import { texts } from '../../localization';
import { saveFile } from '../../shell/helpers/download';
import type { Address } from '../../shell/requests/operations';
import type { Services } from '../../shell/services';
import { nameOf } from '../../widgets/pictures';
import type { DesktopUploadOptions } from '../desktop-upload/desktop-upload';
import { isImageImg, isVideoImg } from '../model/document-kind';
import type { ImageRecord } from '../model/image-record';
import { VideoPlayer } from '../video/video-player';
import { desktopUploadView, imageDetailsView, imagesView, imageView, previewImageView } from '../views';
import { ImageDetailsViewModel } from './details/image-details-view-model';
import { ImageView, isMissing } from './document/image-view';
import type { ImageViewOptions } from './document/image-view-model';
import type { DocumentCategory } from './document-category';
import { ImagesViewModel } from './list/images-view-model';

/**
 * Adds the service to the shared `Services` type by declaration merging. This creates no instance.
 */
declare module '../../shell/services' {
  interface Services {
    imageBindingService: ImageBindingService;
  }
}

/** Time-out for a download, in milliseconds: one hour. */
const LONGEST_DOWNLOAD = 3_600_000;

/** Opens the screens of the documents, and does what the user chooses there. */
export class ImageBindingService {
  readonly imageView: ImageView;
  readonly imageViews = {
    images: imagesView.viewId,
    imageDetails: imageDetailsView.viewId,
    image: imageView.viewId,
    desktopUpload: desktopUploadView.viewId,
    previewImage: previewImageView.viewId,
  };

  constructor(private readonly services: Services) {
    // Keeps Vue from wrapping the service in a proxy, on which the private method `#saveFile`
    // couldn't be called.
    markRaw(this);
    this.imageView = new ImageView(services, this);
  }

  navigateToImages(category: DocumentCategory): void {
    const viewModel = new ImagesViewModel(this.services, category);
    this.services.viewService.navigateToView(imagesView, viewModel);
    viewModel.read();
  }

  /** Opens a picture, plays a video, or downloads any other file. */
  navigateToImage(record: ImageRecord, options?: ImageViewOptions): void {
    if (isImageImg(record)) this.openImageView(record, options);
    else if (isVideoImg(record)) this.playVideo(record);
    else this.downloadImage(record);
  }

  openImageView(record: ImageRecord, options?: ImageViewOptions): void {
    // Only the id is passed on, so the view reads the record itself. `docPdfData` comes after the
    // spread, so the record's value replaces one in `options`.
    this.imageView.load(record._id, { ...options, docPdfData: record.docPdfData });
  }

  /**
   * In the phone's application, the address is opened as a link. In a browser, the file is fetched
   * and then saved, and an empty address does nothing.
   */
  downloadImage(record: ImageRecord): void {
    const { app, dialogs, imageService, links, loadingTool, page } = this.services;
    const address = imageService.getDownloadUlr(record);
    // The phone's application can't save files.
    if (page.isNativeShell) links.openPrivateLink(address);
    // Fetches the file by a request, because a browser's list of downloads would show the private key in `address`.
    else if (address)
      loadingTool.guardSlowReadForElement(
        () => app.view()?.element?.querySelector('ion-content') ?? undefined,
        'general',
        this.#saveFile(address as Address, nameOf(record)),
        (error) => void dialogs.showMessage(isMissing(error) ? texts.imageNotFound : error),
      );
  }

  playVideo(record: ImageRecord): void {
    void new VideoPlayer(this.services).play(record);
  }

  navigateToImageDetails(record: ImageRecord): void {
    const viewModel = new ImageDetailsViewModel(this.services, record, (stored) => {
      const { viewModel: shown } = this.imageView;
      // The document opened last may be a different one, or there may be none. Only a match gets
      // the stored record, and `setImage` also works out its actions again.
      if (shown?.image?._id === stored._id) shown.setImage(stored);
    });
    this.services.viewService.navigateToView(imageDetailsView, viewModel);
  }

  navigateToDesktopUpload(options?: DesktopUploadOptions): void {
    this.services.desktopUpload.navigateToDesktopUpload(options);
  }

  async deleteImage({ _id, sent }: ImageRecord): Promise<void> {
    const { dialogs, imageService, server, viewService } = this.services;
    const question = texts.deleteImageConfirmation + (sent ? texts.deleteSentImage : '');
    if (!(await dialogs.showConfirm(question))) return;
    // Taken before the request, because the user may open another document while it runs, and that
    // one must not be closed.
    const { viewModel } = this.imageView;
    try {
      await imageService.deleteImage(_id, server);
    } catch {
      // The image service has already shown the error.
      return;
    }
    // Reached only after a successful deletion. After a failure, the document stays open.
    if (viewModel) viewService.leave(viewModel);
  }

  async #saveFile(address: Address, name: string): Promise<void> {
    const file = await this.services.requests.ajax<Blob>(address, { reply: 'blob', timeout: LONGEST_DOWNLOAD });
    // Keeps what follows the last slash: "scans/knee.jpg" is saved as "knee.jpg". Without a slash,
    // `lastIndexOf` gives -1, so the slice starts at 0 and keeps the whole name.
    saveFile(file, name.slice(name.lastIndexOf('/') + 1));
  }
}
