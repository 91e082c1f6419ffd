import { formatDate, parseDate, scheduledDatesHelper } from '../../localization';
import { isImageImg, isVideoImg } from './document-kind';
import type { ImageRecord } from './image-record';

/** Properties of a document that lists and cards show. */
export interface ImageDisplayInfo {
  isImage: boolean;
  isVideoImage: boolean;
  isGroupImage: boolean;
  isPdf: boolean;
  isDoc: boolean;
  /** same as `isImage`, for templates of clinics' editions */
  showImg: boolean;
  /** always empty, because the screen loads the picture itself */
  imageSrc: string;
  imageAlt: string;
  /** file name; empty for pictures */
  documentDisplayName: string;
  /** file extension, or the whole name if it has none; a single blank for pictures */
  docExt: string;
  description: string;
  /** formatted for display */
  date: string;
}

/** Returns what lists and cards show of a document. While a document is being uploaded, its record has only files, or
 *  no fields at all. */
export function getImageUI(record: Partial<ImageRecord>): ImageDisplayInfo {
  const { images = [], docType, description = '' } = record;
  const name = images[0]?.name ?? '';
  const date = parseDate(record.date);
  const isImage = isImageImg(record);
  return {
    isImage,
    isVideoImage: isVideoImg(record),
    isGroupImage: images.length > 1,
    isPdf: docType === 'file_pdf',
    isDoc: docType === 'file_doc',
    showImg: isImage,
    imageSrc: '',
    imageAlt: '',
    documentDisplayName: isImage ? '' : name,
    docExt: (!isImage && name.slice(name.lastIndexOf('.') + 1)) || ' ',
    description,
    date: date ? formatDate(date, scheduledDatesHelper.FORMAT7) : '',
  };
}
