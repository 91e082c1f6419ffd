import { config } from '../../config';
import type { DoctorRecord } from '../../doctors';
import type { ImageRecord, PickOptions, SaveOptions } from '../../documents';
import type { Services } from '../../shell/services';
import { AttachImageViewModel } from './attach-image-view-model';
import { attachImageView } from './views';

export interface AttachRequest {
  /** True if the user uploads new files. Otherwise, the user chooses among the documents that are already stored. */
  isNewImage?: boolean;
  /** True if the documents are for a message that is still being written, so that they aren't sent immediately. */
  isNewMessage?: boolean;
  /** Documents that are already attached. New ones are added after them. */
  attachedImages: ImageRecord[];
  /** Called with all attached documents. The new list replaces `attachedImages`. */
  callback(images: ImageRecord[]): void;
  /** Doctor who will receive the documents, if the patient already has a conversation with this doctor. */
  otherParticipant?: DoctorRecord;
  imageOptions?: { uploadOptions?: PickOptions & SaveOptions; shouldAttachVideo?: boolean };
}

/** Lets the user choose or upload documents for a message. */
export class AttachImageService {
  constructor(
    private readonly services: Pick<
      Services,
      'dialogs' | 'imageService' | 'moduleService' | 'navigation' | 'pageLife' | 'pdfService' | 'viewService'
    >,
  ) {}

  /** Lets the user choose or upload documents. Rejects if an upload fails, after an error message was shown. */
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

  /** Opens a PDF form that the user can fill in, and attaches the filled copy. If the user fills in nothing, the
   *  original is attached. */
  #fill(form: ImageRecord, callback: AttachRequest['callback']): void {
    const viewer = this.services.pdfService.createPdfViewer().loadFile(form, 'fill');
    viewer.bind('filledPdfReady', ({ image }) => {
      // Closes the form and the list of documents behind it.
      this.services.viewService.leave(viewer, 2);
      callback([image]);
    });
  }
}

const isFillable = ({ docPdfData }: ImageRecord): boolean =>
  config.featuresConfig.editPdfEnabled && Boolean(docPdfData?.elementsEdit?.length);
