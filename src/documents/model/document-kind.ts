/*
 * Recognizes pictures and videos by `docType`; a missing or empty one means a picture.
 */
import type { ImageRecord } from './image-record';

type Kind = Pick<ImageRecord, 'docType'>;

export const isImageImg = ({ docType }: Kind): boolean => !docType || docType === 'file_image';
export const isVideoImg = ({ docType }: Kind): boolean => docType === 'file_video';
