import { texts } from '../../../localization';

export interface UploadAction {
  id: string;
  text: string;
  /** what the picker offers */
  mimeType: string;
}

/** What can be uploaded, for every menu that offers it. */
export const uploadActions = (): UploadAction[] => [
  { id: 'uploadImage', text: texts.uploadImage, mimeType: 'image/*' },
  { id: 'uploadVideo', text: texts.uploadVideo, mimeType: 'video/*' },
  { id: 'uploadDocument', text: texts.uploadDocument, mimeType: 'application/*' },
];
