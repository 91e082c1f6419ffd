import { isCovered } from '../../toolkit/covered';
import { openWindow } from '../dialogs/open-window';
import SignedOutCover from './SignedOutCover.vue';

/** text on the cover, and action of its button */
export interface CoverOffer {
  text: string;
  onSignIn(): void;
}

/** Hides the whole page. Returns a function that shows the page again. */
export function coverPage(offer?: CoverOffer): () => void {
  const focused = document.activeElement;
  isCovered.value = true;
  // Hides the elements with CSS, because removing them would lose iframes and scroll positions.
  document.documentElement.classList.add('shows-nothing');
  const removeCover = offer && openWindow(SignedOutCover, { ...offer });
  return () => {
    removeCover?.();
    document.documentElement.classList.remove('shows-nothing');
    isCovered.value = false;
    if (focused instanceof HTMLElement) focused.focus({ preventScroll: true });
  };
}
