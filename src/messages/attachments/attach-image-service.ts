import { config } from '../../config';
import type { DoctorRecord } from '../../doctors';
import type { ImageRecord, PickOptions, SaveOptions } from '../../documents';
import type { Services } from '../../shell/services';
import { AttachImageViewModel } from './attach-image-view-model';
import { attachImageView } from './views';

export interface AttachRequest {
  /** Uploads new files at once; otherwise the user may choose among their documents. */
  isNewImage?: boolean;
  /** The message is still being written. */
  isNewMessage?: boolean;
  /** New documents come behind these. */
  attachedImages: ImageRecord[];
  /** gets all of them */
  callback(images: ImageRecord[]): void;
  /** whom the documents go to, if they have a conversation with the patient */
  otherParticipant?: DoctorRecord;
  imageOptions?: { uploadOptions?: PickOptions & SaveOptions; shouldAttachVideo?: boolean };
}

/** The way of documents into messages and answers. */
export class AttachImageService {
  constructor(
    private readonly services: Pick<
      Services,
      'dialogs' | 'imageService' | 'moduleService' | 'navigation' | 'pageLife' | 'pdfService' | 'viewService'
    >,
  ) {}

  /** Rejects when nothing was uploaded, and the user has read why. */
  async attachImageRequest(request: AttachRequest): Promise<void> {
    if (request.isNewImage) await this.#upload(request);
    else this.#choose(request);
  }

  async #upload({ attachedImages, callback, imageOptions = {} }: AttachRequest): Promise<void> {
    const { imageService } = this.services;
    const { shouldAttachVideo, uploadOptions } = imageOptions;
    const images = await (shouldAttachVideo
      ? imageService.selectAndSaveVideo(uploadOptions)
      : imageService.uploadAndSaveImages(uploadOptions));
    callback([...attachedImages, ...images]);
  }

  #choose({ attachedImages, callback, isNewMessage, otherParticipant }: AttachRequest): void {
    const { viewService } = this.services;
    const viewModel = new AttachImageViewModel(this.services, attachedImages, otherParticipant, isNewMessage);
    viewModel.bind('attachImageSelected', ({ selectedImages }) => {
      const [first] = selectedImages;
      if (first && selectedImages.length === 1 && isFillable(first)) {
        if (viewService.getCurrentViewModel() === viewModel) this.#fill(first, callback);
        return;
      }
      viewService.leave(viewModel);
      callback(selectedImages);
    });
    viewService.navigateToView(attachImageView, viewModel);
    viewService.showLoading(attachImageView, viewModel.load());
  }

  /** The filled copy goes out in place of the form. */
  #fill(form: ImageRecord, callback: AttachRequest['callback']): void {
    const viewer = this.services.pdfService.createPdfViewer().loadFile(form, 'fill');
    viewer.bind('filledPdfReady', ({ image }) => {
      // Past the chooser, which has done its work.
      this.services.viewService.leave(viewer, 2);
      callback([image]);
    });
  }
}

const isFillable = ({ docPdfData }: ImageRecord): boolean =>
  config.featuresConfig.editPdfEnabled && Boolean(docPdfData?.elementsEdit?.length);
