import { texts } from '../../../localization';
import { saveOwnChanges } from '../../../shell/forms/record-form';
import type { Services } from '../../../shell/services';
import { plainCopy, ViewModel } from '../../../toolkit';
import { isImageImg, isVideoImg } from '../../model/document-kind';
import { getImageUI, type ImageDisplayInfo } from '../../model/image-display-info';
import type { ImageRecord } from '../../model/image-record';
import type { PdfBoxes } from '../../model/pdf-boxes';
import type { PdfViewerService } from '../../pdf/pdf-viewer-service';
import { VideoPlayer, type VideoServices } from '../../video/video-player';
import { actionsFor, type ImageAction, type ImageActionId } from './image-actions';
import { PdfBoxesForm } from './pdf-boxes-form';

export interface ImageViewOptions {
  /** true if the document was opened from a conversation or another screen, only to be viewed */
  imageDialogMode?: boolean;
  docPdfData?: PdfBoxes | null;
  /** returns the actions to offer in place of the usual ones */
  customActionsCallback?: (record: ImageRecord) => ImageAction[];
}

interface ImageEvents {
  imageAction: { action: ImageActionId; image: ImageRecord };
  downloadImageEvent: { image: ImageRecord };
  /** Triggered when the document could not be read and the user tries again. */
  readAgain: object;
}

type Needs = VideoServices &
  Pick<Services, 'imageService' | 'loadingTool' | 'nativeShell' | 'navigation' | 'pdfService' | 'server'>;

const EMPTY = 'data:,';

/** View model of one document: a picture, a video or another file. */
export class ImageViewModel extends ViewModel<ImageEvents> {
  image?: ImageRecord;
  sourceImage?: ImageRecord;
  imageSrc = EMPTY;
  /** data URL of a small version that is shown until the picture has loaded */
  previewSrc = '';
  imageLoaded = false;
  /** true if the service has no picture that the browser can draw */
  isUnreadable = false;
  /** message that is shown in place of the document */
  problem = '';
  isDocument = false;
  isPhotoImage = false;
  isVideoImage = false;
  imageActions: ImageAction[] = [];
  readonly imageDialogMode: boolean;
  shouldOpenViewer = false;
  downloadButtonText = '';
  readonly videoPlayer: VideoPlayer;
  readonly pdfViewer: PdfViewerService;

  constructor(
    private readonly services: Needs,
    private readonly options: ImageViewOptions = {},
  ) {
    super();
    this.imageDialogMode = options.imageDialogMode ?? false;
    this.videoPlayer = new VideoPlayer(services);
    this.pdfViewer = services.pdfService.createPdfViewer();
    this.setShouldOpenViewer(options.docPdfData);
  }

  setImage(record: ImageRecord): void {
    const { customActionsCallback } = this.options;
    this.image = record;
    this.sourceImage = record;
    this.isPhotoImage = isImageImg(record);
    this.isVideoImage = isVideoImg(record);
    this.isDocument = !this.isPhotoImage && !this.isVideoImage;
    const { canWrite } = this.services.user;
    this.imageActions = customActionsCallback?.(record) ?? actionsFor(record, this.imageDialogMode, canWrite);
  }

  get imgUI(): ImageDisplayInfo | undefined {
    return this.image && getImageUI(this.image);
  }

  loadImage(dataUri: string): void {
    this.imageSrc = dataUri;
    this.imageLoaded = true;
  }

  onUnreadable(): void {
    this.isUnreadable = true;
  }

  /** Decides whether the download button opens the PDF editor. On phones and tablets, it always downloads the file. */
  setShouldOpenViewer(docPdfData?: PdfBoxes | null): void {
    this.shouldOpenViewer = Boolean(docPdfData) && !this.services.nativeShell.device.system;
    this.downloadButtonText = this.shouldOpenViewer ? texts.editDocument : texts.downloadDocument;
  }

  onImageAction({ action }: { action: Pick<ImageAction, 'id'> }): void {
    if (this.image) this.trigger('imageAction', { action: action.id, image: plainCopy(this.image) });
  }

  onDownload(): void {
    if (!this.image) return;
    if (this.shouldOpenViewer) this.loadEditPdf();
    else this.trigger('downloadImageEvent', { image: plainCopy(this.image) });
  }

  onPlay(): void {
    const view = this.services.viewService.getCurrentViewElementId();
    if (this.image) void this.videoPlayer.play(this.image, document.querySelector(`${view} .video-inline-player`));
  }

  onReadAgain(): void {
    this.trigger('readAgain', {});
  }

  loadEditPdf(): void {
    const { dialogs, user, viewService } = this.services;
    if (!this.image) return;
    const editor = this.pdfViewer.loadFile(plainCopy(this.image), user.canWrite ? 'edit' : 'review');
    const form = new PdfBoxesForm(this.services, plainCopy(this.image), () => editor.boxes);
    // Stores the boxes before the editor closes. Resolves with true if they could not be stored, and the editor then
    // stays open.
    editor.holdSave = async () => {
      editor.loading = true;
      const saving = saveOwnChanges(form, this.services);
      return !(await saving.catch((error) => void dialogs.showMessage(error)));
    };
    editor.bind('editPdfDone', () => {
      this.setShouldOpenViewer(form.image.docPdfData);
      this.setImage(form.image);
      viewService.leave(editor);
    });
  }
}
