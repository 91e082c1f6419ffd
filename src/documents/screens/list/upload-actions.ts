/*
 * Supplies the choices of an upload menu, reading their texts anew at each call, so the words are
 * those loaded by then.
 */
import { texts } from '../../../localization';

export interface UploadAction {
  id: string;
  text: string;
  /** kind of files that the file picker offers */
  mimeType: string;
}

export const uploadActions = (): UploadAction[] => [
  { id: 'uploadImage', text: texts.uploadImage, mimeType: 'image/*' },
  { id: 'uploadVideo', text: texts.uploadVideo, mimeType: 'video/*' },
  { id: 'uploadDocument', text: texts.uploadDocument, mimeType: 'application/*' },
];
