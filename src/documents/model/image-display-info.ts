import { formatDate, parseDate, scheduledDatesHelper } from '../../localization';
import { isImageImg, isVideoImg } from './document-kind';
import type { ImageRecord } from './image-record';

/** What lists and cards show of a document. */
export interface ImageDisplayInfo {
  isImage: boolean;
  isVideoImage: boolean;
  isGroupImage: boolean;
  isPdf: boolean;
  isDoc: boolean;
  /** as `isImage`; templates of editions read it */
  showImg: boolean;
  /** empty: the screen loads the picture */
  imageSrc: string;
  imageAlt: string;
  /** empty for pictures */
  documentDisplayName: string;
  /** a single blank when there is none */
  docExt: string;
  description: string;
  /** ready to show */
  date: string;
}

/** Lists also show documents whose upload is still under way: they have nothing but files, or not even those. */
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
