import { toRaw } from 'vue';
import { texts } from '../../localization';
import type { ShellServices } from '../services';

/** Closes a detail view whose record was deleted on another device, and tells the user about that. Does nothing while
 *  another view is in front, because `leave` could take the user away from a half-filled form there. So call this again
 *  when the detail view is shown again. */
export function leaveGoneRecord(
  viewModel: object,
  leave: () => void,
  { dialogs, viewService }: Pick<ShellServices, 'dialogs' | 'viewService'>,
): void {
  if (toRaw(viewService.getCurrentViewModel()) !== toRaw(viewModel)) return;
  void dialogs.showMessage(texts.goneElsewhere);
  leave();
}
