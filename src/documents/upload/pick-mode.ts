import { format, texts } from '../../localization';

const videos = '.mp4 .m4a .m4p .m4b .m4r .m4v .m1v .ogg .mov .qt .webm .asf .wma .wmv .avi'.split(' ');
const documents = [...'.dcm .jpg .jpeg .png .zip .rtf .txt .doc .docx .pdf'.split(' '), ...videos];

/** What the user may choose. */
export interface PickMode {
  isMultiple: boolean;
  extensions: string[];
  /** shown for a file of another kind */
  refusal: 'selectValidFilesNew' | 'selectImageOrPdf';
}

export const pickModes = {
  documents: { isMultiple: true, extensions: documents, refusal: 'selectValidFilesNew' },
  video: { isMultiple: false, extensions: documents, refusal: 'selectValidFilesNew' },
  imageOrPdf: { isMultiple: false, extensions: ['.jpg', '.jpeg', '.png', '.pdf'], refusal: 'selectImageOrPdf' },
} satisfies Record<string, PickMode>;

/** of all files together */
const MOST_MEGABYTES = 200;
const MEGABYTE = 1024 ** 2;

const extensionOf = (name: string): string | undefined => /\.[^.]*$/.exec(name)?.[0].toLowerCase();

export const isVideoName = (name: string): boolean => videos.includes(extensionOf(name) ?? '');

/** What the user reads of files that can't be uploaded. */
export function refusalOf(files: readonly Pick<File, 'name' | 'size'>[], mode: PickMode): string | undefined {
  if (!files.every(({ name }) => mode.extensions.includes(extensionOf(name) ?? ''))) return texts[mode.refusal];
  const size = files.reduce((sum, file) => sum + file.size, 0);
  if (size > MOST_MEGABYTES * MEGABYTE) return format(texts.maxImageSizeWarning, MOST_MEGABYTES);
}
