import { config } from '../../../config';
import { texts } from '../../../localization';
import type { SheetAction } from '../../../toolkit';
import { isImageImg } from '../../model/document-kind';
import type { ImageRecord } from '../../model/image-record';

/** Actions on a document. `EditPdf` and `Ask` are offered only by clinics' editions. */
export type ImageActionId = 'View' | 'Edit' | 'Delete' | 'EditPdf' | 'Ask';

export interface ImageAction extends SheetAction {
  id: ImageActionId;
  text: string;
}

/** Returns the actions that the user has for a document. `isDialog` is true if the document was opened from a
 *  conversation, where it can only be viewed. */
export function actionsFor(record: ImageRecord, isDialog: boolean, canWrite: boolean): ImageAction[] {
  const view: ImageAction = { id: 'View', text: texts.displayInViewer };
  if (isDialog) return [view];
  const actions: ImageAction[] = isImageImg(record) ? [{ id: 'Edit', text: texts.edit }, view] : [];
  if (!record.received && !config.featuresConfig.disableDeleteData)
    actions.push({ id: 'Delete', text: texts.delete, cssClass: 'alert-text' });
  return canWrite ? actions : actions.filter(({ id }) => id === 'View');
}
