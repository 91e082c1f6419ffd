export type { DesktopUploadOptions } from './desktop-upload/desktop-upload';
export { isImageImg, isVideoImg } from './model/document-kind';
export { getImageUI, type ImageDisplayInfo } from './model/image-display-info';
export type { ImageFile, ImageRecord } from './model/image-record';
export type { PdfBoxes, PdfElement, Stroke } from './model/pdf-boxes';
export { documentsIcon } from './screens/list/icon';
export { type UploadAction, uploadActions } from './screens/list/upload-actions';
export type { PickOptions } from './upload/image-file-upload';
export type { SaveOptions } from './upload/image-upload-client';
