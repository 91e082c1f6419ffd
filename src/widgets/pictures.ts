/** Fields that lists need of a stored document, whatever its kind. */
export interface ListedDocument {
  /** undefined during the upload */
  _id?: string;
  /** address of the picture on this device; used until the upload is complete */
  localSrc?: string;
  /** Files of the document. Lists show the first one. A document with several files is a group. */
  images?: readonly { name: string }[];
  /** kind of document; undefined or "file_image" for a picture */
  docType?: string;
  received?: boolean;
  videoProcessing?: boolean;
  videoUploadFailed?: boolean;
  docPdfData?: { waitingSign?: boolean; forPatient?: boolean } | null;
  thumbnailSize?: { width: number; height: number };
  /** promise of the upload that is still running */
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
  /** text as stored, with HTML character references */
  description: string;
  date: string;
}

/** Source from which widgets get pictures of people and documents. */
export interface PictureSource {
  /** Returns a picture from the device's cache as a data address, or null if it isn't there. */
  getAvatarDataUri(id: string): string | null;
  loadAvatarDataUri(id: string): Promise<string>;
  getImageThumbnailDataUri(record: ListedDocument): Promise<string>;
  /** Resolves with the patient's documents. */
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
/** Returns the extension of the first file's name. */
export const extensionOf = (record: ListedDocument): string => /\.([^.]+)$/.exec(nameOf(record))?.[1] ?? '';
