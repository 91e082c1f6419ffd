import type { RestService } from '../../shell/requests/rest-service';
import type { IsoDate } from '../../shell/requests/wire-types';
import type { PdfBoxes } from './pdf-boxes';

export interface ImageFile {
  _id: string;
  /** as uploaded; a file from an archive keeps its folders */
  name: string;
}

/** A stored document of any kind: "image" is its name on the server. */
export interface ImageRecord {
  _id: string;
  /** The first stands for the document; more than one make a group. */
  images: ImageFile[];
  /** the file whose thumbnail stands for the document, if not the first */
  thumbnailId?: string;
  /** missing: a picture; an unknown kind counts as a plain document */
  docType?: 'file_image' | 'file_video' | 'file_pdf' | 'file_doc' | (string & {});
  description?: string;
  date: IsoDate;
  /** imaging kind */
  type?: '1' | '2' | '3' | '4' | '5' | '6' | '7';
  category?: string;
  /** came from a doctor */
  received?: boolean;
  /** was sent in a conversation */
  sent?: boolean;
  /** recording of a call: not listed with the documents */
  isRecording?: boolean;
  /** the server is still converting the video */
  videoProcessing?: boolean;
  videoUploadFailed?: boolean;
  docPdfData?: PdfBoxes | null;

  /** Only on the device, in lists: the upload that is still under way, and the size of its picture. */
  savingPromise?: Promise<ImageRecord[]>;
  thumbnailSize?: { width: number; height: number };
}

declare module '../../shell/requests/rest-service' {
  interface RestServices {
    image: RestService<ImageRecord>;
  }
}
