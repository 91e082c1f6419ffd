import { texts } from '../../../localization';
import { ViewModel } from '../../../toolkit';

interface PreviewPicture {
  name: string;
  /** object URL, valid as long as the view model exists */
  src: string;
}

interface PreviewFile {
  name: string;
  /** file extension, in upper or lower case as in the name */
  docExt: string;
  isPdf: boolean;
  isDoc: boolean;
}

/** View model of the preview, which shows the chosen files before they are uploaded. */
export class ImagePreviewViewModel extends ViewModel {
  /** pictures among the given files, in reverse order */
  pictures: PreviewPicture[] = [];
  fileList: PreviewFile[] = [];
  isUsed = false;
  readonly #used: Promise<void>;
  #resolve?: () => void;

  constructor(
    files: readonly File[],
    readonly useText = texts.use,
  ) {
    super();
    this.#used = new Promise((resolve) => {
      this.#resolve = resolve;
    });
    for (const file of files)
      if (file.type.startsWith('image')) this.#addPicture(file);
      else this.#addFile(file.name);
  }

  /** Resolves when the user confirms the files. Never settles if the user goes back. */
  showPreview(): Promise<void> {
    return this.#used;
  }

  onUse(event?: Event): void {
    event?.preventDefault();
    this.isUsed = true;
    this.#resolve?.();
  }

  /** Shows only the name of a picture that the browser can't draw. The picture can still be uploaded. */
  showAsFile(picture: PreviewPicture): void {
    this.pictures = this.pictures.filter(({ src }) => src !== picture.src);
    this.#addFile(picture.name);
  }

  #addPicture(file: File): void {
    this.track(() => {
      const src = URL.createObjectURL(file);
      this.pictures.unshift({ name: file.name, src });
      return () => URL.revokeObjectURL(src);
    });
  }

  #addFile(name: string): void {
    const docExt = name.slice(name.lastIndexOf('.') + 1);
    this.fileList.push({ name, docExt, isPdf: docExt === 'pdf', isDoc: ['doc', 'docx'].includes(docExt) });
  }
}
