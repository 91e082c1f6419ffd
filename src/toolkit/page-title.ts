/*
 * Keeps a view's accessible name and the document's title in step with its `h1`, until the
 * returned function is called.
 */
import { afterFrame } from './after-frame';

let siteTitle: string | undefined;

/** Names a view after its heading, and the page after both. Returns its ending. */
export function followHeading(view: HTMLElement): () => void {
  // Read only once, because later the title already contains a heading, and each further view
  // would add another one.
  siteTitle ??= document.title;
  const heading = view.querySelector('h1');
  if (!heading) {
    view.removeAttribute('aria-labelledby');
    document.title = siteTitle;
    return () => {};
  }
  heading.id ||= `${view.id}-heading`;
  view.setAttribute('aria-labelledby', heading.id);
  const nameThePage = () => {
    document.title = [heading.textContent?.trim(), siteTitle].filter(Boolean).join(' – ');
  };
  const cancel = afterFrame(nameThePage);
  const observer = new MutationObserver(nameThePage);
  // `characterData` with `subtree` is needed to notice a text node that is changed in place, not
  // replaced.
  observer.observe(heading, { childList: true, characterData: true, subtree: true });
  return () => {
    cancel();
    observer.disconnect();
  };
}
