import { isCovered } from '../../toolkit/covered';
import { openWindow } from '../dialogs/open-window';
import SignedOutCover from './SignedOutCover.vue';

/** text on the cover, and action of its button */
export interface CoverOffer {
  text: string;
  onSignIn(): void;
}

/** Hides the whole page, so that it can't be used. Returns a function that shows the page again. The page stays in the
 *  document, because otherwise iframes and scroll positions would be lost. */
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
