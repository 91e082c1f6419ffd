import { format, texts } from '../../localization';

const videos = '.mp4 .m4a .m4p .m4b .m4r .m4v .m1v .ogg .mov .qt .webm .asf .wma .wmv .avi'.split(' ');
const documents = [...'.dcm .jpg .jpeg .png .zip .rtf .txt .doc .docx .pdf'.split(' '), ...videos];

/** Rules for the files that the user may choose. */
export interface PickMode {
  isMultiple: boolean;
  extensions: string[];
  /** key of the message about a file of another kind */
  refusal: 'selectValidFilesNew' | 'selectImageOrPdf';
}

export const pickModes = {
  documents: { isMultiple: true, extensions: documents, refusal: 'selectValidFilesNew' },
  video: { isMultiple: false, extensions: documents, refusal: 'selectValidFilesNew' },
  imageOrPdf: { isMultiple: false, extensions: ['.jpg', '.jpeg', '.png', '.pdf'], refusal: 'selectImageOrPdf' },
} satisfies Record<string, PickMode>;

/** limit for all files together */
const MOST_MEGABYTES = 200;
const MEGABYTE = 1024 ** 2;

const extensionOf = (name: string): string | undefined => /\.[^.]*$/.exec(name)?.[0].toLowerCase();

export const isVideoName = (name: string): boolean => videos.includes(extensionOf(name) ?? '');

/** Returns the message for the user if the files can't be uploaded. */
export function refusalOf(files: readonly Pick<File, 'name' | 'size'>[], mode: PickMode): string | undefined {
  if (!files.every(({ name }) => mode.extensions.includes(extensionOf(name) ?? ''))) return texts[mode.refusal];
  const size = files.reduce((sum, file) => sum + file.size, 0);
  if (size > MOST_MEGABYTES * MEGABYTE) return format(texts.maxImageSizeWarning, MOST_MEGABYTES);
}
