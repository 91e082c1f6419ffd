import { isCovered } from '../../toolkit/covered';
import { openWindow } from '../dialogs/open-window';
import SignedOutCover from './SignedOutCover.vue';

/** Takes everything out of sight and reach. `onSignIn` offers its owner the way back. Answers what shows the page again, as
 *  it was: frames and scroll positions would be lost if they left the document. */
export function coverPage(onSignIn?: () => void): () => void {
  const focused = document.activeElement;
  isCovered.value = true;
  document.documentElement.classList.add('shows-nothing');
  const removeCover = onSignIn && openWindow(SignedOutCover, { onSignIn });
  return () => {
    removeCover?.();
    document.documentElement.classList.remove('shows-nothing');
    isCovered.value = false;
    if (focused instanceof HTMLElement) focused.focus({ preventScroll: true });
  };
}
