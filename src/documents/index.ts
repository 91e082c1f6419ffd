export type { DesktopUploadOptions } from './desktop-upload/desktop-upload';
export { isImageImg, isVideoImg } from './model/document-kind';
export { getImageUI, type ImageDisplayInfo } from './model/image-display-info';
export type { ImageFile, ImageRecord } from './model/image-record';
export type { PdfBoxes, PdfElement, Stroke } from './model/pdf-boxes';
