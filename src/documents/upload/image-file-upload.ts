import { markRaw } from 'vue';
import type { Services } from '../../shell/services';
import { isVideoName, type PickMode, pickModes, refusalOf } from './pick-mode';
import { findUploadForm, readUploadForm, type UploadFields } from './upload-form';
import { VideoUploadValidator } from './video-upload-validator';

export interface PickOptions {
  /** true to allow only a single picture or PDF */
  imageAndPdf?: boolean;
  /** kind of files that the file picker offers, such as "image/*" */
  mimeType?: string;
}

declare module '../../shell/services' {
  interface Services {
    imageFileUpload: ImageFileUpload;
  }
}

/** Lets the user choose files. Without a valid choice, `selectUploadImages` and `selectVideo` never settle. */
export class ImageFileUpload {
  readonly #validator: VideoUploadValidator;
  #mode: PickMode = pickModes.documents;
  #onPicked?: () => void;
  #input?: HTMLInputElement;

  constructor(private readonly services: Pick<Services, 'dialogs' | 'nativeShell' | 'page' | 'reports'>) {
    markRaw(this);
    this.#validator = new VideoUploadValidator(services);
  }

  /** Input with the files that the user has chosen last. */
  get fileUploadElement(): HTMLInputElement {
    if (!this.#input) {
      this.#input = findUploadForm().querySelector<HTMLInputElement>('[name=image]')!;
      this.#input.addEventListener('change', () => {
        this.#check().catch((error) => this.services.reports.trackError(error));
      });
    }
    return this.#input;
  }

  selectUploadImages({ imageAndPdf, mimeType }: PickOptions = {}): Promise<void> {
    return this.#open(imageAndPdf ? pickModes.imageOrPdf : pickModes.documents, mimeType);
  }

  selectVideo(): Promise<void> {
    return this.#open(pickModes.video, 'video/mp4,video/x-m4v,video/*');
  }

  getUploadData(fields: UploadFields = {}): FormData {
    return readUploadForm(fields);
  }

  async #open(mode: PickMode, accept = ''): Promise<void> {
    const input = this.fileUploadElement;
    this.#mode = mode;
    input.multiple = mode.isMultiple;
    if (accept) input.accept = accept;
    else input.removeAttribute('accept');
    const { device, isPresent } = this.services.nativeShell;
    // In Android's application, the attribute `capture` makes the file picker offer the camera as well.
    const isAndroid = isPresent && device.system === 'android';
    // Only Android's application may wait here: browsers open a file picker only right after a press.
    input.toggleAttribute('capture', isAndroid && !accept.startsWith('video') && (await this.#mayPhotograph()));
    // Without this reset, choosing the same file again would trigger no event.
    input.value = '';
    const picked = new Promise<void>((resolve) => {
      this.#onPicked = resolve;
    });
    input.click();
    return picked;
  }

  /** Resolves with whether the camera may be used, and asks for the permission if necessary. */
  async #mayPhotograph(): Promise<boolean> {
    const { permissions } = this.services.nativeShell;
    try {
      return (await permissions.has('CAMERA')) || (await permissions.request(['CAMERA']));
    } catch (error) {
      this.services.reports.trackError(error);
      return false;
    }
  }

  async #check(): Promise<void> {
    const files = [...this.fileUploadElement.files!];
    const onPicked = this.#onPicked;
    const refusal = refusalOf(files, this.#mode);
    if (refusal) void this.services.dialogs.showMessage(refusal);
    if (refusal || !files[0]) return;
    if (isVideoName(files[0].name) && !(await this.#validator.isAccepted(files[0]))) return;
    // The check takes a while. If the user has opened the file picker again meanwhile, the file that was checked is
    // ignored, because the input no longer contains it.
    if (onPicked === this.#onPicked) onPicked?.();
  }
}
