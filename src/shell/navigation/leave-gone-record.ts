import { toRaw } from 'vue';
import { texts } from '../../localization';
import type { ShellServices } from '../services';

/** Closes a detail view whose record was deleted elsewhere, and shows a message about that. Call this if the record is
 *  missing after a read of the records, or when the view is shown again. Does nothing while another view is in front,
 *  so that a form there keeps its entries. */
export function leaveGoneRecord(
  viewModel: object,
  leave: () => void,
  { dialogs, viewService }: Pick<ShellServices, 'dialogs' | 'viewService'>,
): void {
  if (toRaw(viewService.getCurrentViewModel()) !== toRaw(viewModel)) return;
  void dialogs.showMessage(texts.goneElsewhere);
  leave();
}
