import { isCovered } from '../../toolkit/covered';
import { openWindow } from '../dialogs/open-window';
import SignedOutCover from './SignedOutCover.vue';

/** What its owner reads on the cover, and the way back that its button offers. */
export interface CoverOffer {
  text: string;
  onSignIn(): void;
}

/** Takes everything out of sight and reach. Answers what shows the page again, as it was: frames and scroll positions would
 *  be lost if they left the document. */
export function coverPage(offer?: CoverOffer): () => void {
  const focused = document.activeElement;
  isCovered.value = true;
  document.documentElement.classList.add('shows-nothing');
  const removeCover = offer && openWindow(SignedOutCover, { ...offer });
  return () => {
    removeCover?.();
    document.documentElement.classList.remove('shows-nothing');
    isCovered.value = false;
    if (focused instanceof HTMLElement) focused.focus({ preventScroll: true });
  };
}
