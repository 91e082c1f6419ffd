/** What lists show of a stored document. Documents of every kind have these fields. */
export interface ListedDocument {
  /** missing while it is being uploaded */
  _id?: string;
  /** address of the picture on this device, while it is being uploaded */
  localSrc?: string;
  /** The first file stands for the document; several make a group. */
  images?: readonly { name: string }[];
  /** missing: a picture */
  docType?: string;
  received?: boolean;
  videoProcessing?: boolean;
  videoUploadFailed?: boolean;
  docPdfData?: { waitingSign?: boolean; forPatient?: boolean } | null;
  thumbnailSize?: { width: number; height: number };
  /** the upload that is still under way */
  savingPromise?: Promise<ListedDocument[]>;
}

export interface DocumentCardInfo {
  isImage: boolean;
  isVideoImage: boolean;
  isGroupImage: boolean;
  isPdf: boolean;
  isDoc: boolean;
  documentDisplayName: string;
  docExt: string;
  /** as stored, with character references */
  description: string;
  date: string;
}

/** Where widgets take pictures of people and documents from. */
export interface PictureSource {
  /** What is already on the device, as a data address. */
  getAvatarDataUri(id: string): string | null;
  loadAvatarDataUri(id: string): Promise<string>;
  getImageThumbnailDataUri(record: ListedDocument): Promise<string>;
  /** the patient's documents */
  getImages(): Promise<ListedDocument[]>;
  /** Reads one document again from the server. */
  refreshImageData(id: string): Promise<ListedDocument>;
  getImageUI(record: ListedDocument): DocumentCardInfo;
}

declare module '../shell/services' {
  interface Services {
    pictures: PictureSource;
  }
}

export const isPicture = ({ docType }: ListedDocument): boolean => !docType || docType === 'file_image';
export const isVideo = ({ docType }: ListedDocument): boolean => docType === 'file_video';
export const isGroup = ({ images = [] }: ListedDocument): boolean => images.length > 1;
export const nameOf = ({ images }: ListedDocument): string => images?.[0]?.name ?? '';
/** What follows the last full stop of the first file's name. */
export const extensionOf = (record: ListedDocument): string => /\.([^.]+)$/.exec(nameOf(record))?.[1] ?? '';
