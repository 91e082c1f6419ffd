import type { RestService } from '../../shell/requests/rest-service';
import type { IsoDate } from '../../shell/requests/wire-types';
import type { PdfBoxes } from './pdf-boxes';

export interface ImageFile {
  _id: string;
  /** name as uploaded; files from an archive keep the names of their folders */
  name: string;
}

/** Stored document of any kind. The server calls all of them "image". */
export interface ImageRecord {
  _id: string;
  /** files of the document */
  images: ImageFile[];
  /** id of the file whose thumbnail represents the document, if it isn't the first */
  thumbnailId?: string;
  /** 'file_image' or missing for a picture; unknown kinds count as plain documents */
  docType?: 'file_image' | 'file_video' | 'file_pdf' | 'file_doc' | (string & {});
  description?: string;
  date: IsoDate;
  /** kind of imaging, as an index of `texts.imageTypes` */
  type?: '1' | '2' | '3' | '4' | '5' | '6' | '7';
  category?: string;
  /** true if a doctor has sent the document */
  received?: boolean;
  /** true if the patient has sent the document in a conversation */
  sent?: boolean;
  /** true for the recording of a call, which isn't listed with the documents */
  isRecording?: boolean;
  /** true while the server is converting the video */
  videoProcessing?: boolean;
  videoUploadFailed?: boolean;
  docPdfData?: PdfBoxes | null;

  /** `savingPromise` (the upload in progress) and `thumbnailSize` (the picture's size) exist only on this device, for
   *  documents that aren't stored or sent yet. */
  savingPromise?: Promise<ImageRecord[]>;
  thumbnailSize?: { width: number; height: number };
}

declare module '../../shell/requests/rest-service' {
  interface RestServices {
    image: RestService<ImageRecord>;
  }
}
