import { toRaw } from 'vue';
import { texts } from '../../localization';
import type { ShellServices } from '../services';

/** Closes a detail view with a message that its record was deleted elsewhere. The caller finds out that the record is
 *  gone: after each read of the records, and again when the view is shown. While another view is in front nothing
 *  happens, so a form there keeps its entries. */
export function leaveGoneRecord(
  viewModel: object,
  leave: () => void,
  { dialogs, viewService }: Pick<ShellServices, 'dialogs' | 'viewService'>,
): void {
  if (toRaw(viewService.getCurrentViewModel()) !== toRaw(viewModel)) return;
  void dialogs.showMessage(texts.goneElsewhere);
  leave();
}
