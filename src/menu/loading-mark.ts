import type { MenuData } from './menu-data';

const MARK = 'menu-loading';
let timer: ReturnType<typeof setTimeout> | undefined;

export function clearLoadingMarks(): void {
  clearTimeout(timer);
  for (const link of document.querySelectorAll(`.${MARK}`)) link.classList.remove(MARK);
}

/** Marks a clicked link while the page behind it is loading. */
export function markLoading(link: HTMLElement, { elementLoadingDelay, vemoraUrl }: MenuData): void {
  clearLoadingMarks();
  timer = setTimeout(() => {
    link.classList.add(MARK);
    // The server never answers the request for this picture. If the user stops loading the page, the browser cancels
    // the request and calls `onerror`, which removes the mark.
    const picture = new Image();
    picture.onerror = clearLoadingMarks;
    picture.src = `${vemoraUrl}/endlessLoading.png`;
  }, elementLoadingDelay);
}
