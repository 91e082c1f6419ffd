import { toRaw } from 'vue';
import { texts } from '../../localization';
import type { ShellServices } from '../services';

/** The detail of a record that another device has deleted says so and closes. Call it after each read of the records and
 *  when the view is shown: what was typed in a form above it stays there until the user comes back. */
export function leaveGoneRecord(
  viewModel: object,
  leave: () => void,
  { dialogs, viewService }: Pick<ShellServices, 'dialogs' | 'viewService'>,
): void {
  if (toRaw(viewService.getCurrentViewModel()) !== toRaw(viewModel)) return;
  void dialogs.showMessage(texts.goneElsewhere);
  leave();
}
