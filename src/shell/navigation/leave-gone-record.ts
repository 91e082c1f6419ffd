import { toRaw } from 'vue';
import { texts } from '../../localization';
import type { ShellServices } from '../services';

/** Closes a detail view whose record was deleted on another device, and tells the user about that. Call this when the
 *  record is missing after the records were read again. While another view is in front, this does nothing, so that a
 *  form there keeps its entries. So call it again when the detail view is shown again. */
export function leaveGoneRecord(
  viewModel: object,
  leave: () => void,
  { dialogs, viewService }: Pick<ShellServices, 'dialogs' | 'viewService'>,
): void {
  if (toRaw(viewService.getCurrentViewModel()) !== toRaw(viewModel)) return;
  void dialogs.showMessage(texts.goneElsewhere);
  leave();
}
