import type { MenuData } from './menu-data';

const MARK = 'menu-loading';
let timer: ReturnType<typeof setTimeout> | undefined;

export function clearLoadingMarks(): void {
  clearTimeout(timer);
  for (const link of document.querySelectorAll(`.${MARK}`)) link.classList.remove(MARK);
}

/** Shows at a clicked link that its page is still loading. */
export function markLoading(link: HTMLElement, { elementLoadingDelay, vemoraUrl }: MenuData): void {
  clearLoadingMarks();
  timer = setTimeout(() => {
    link.classList.add(MARK);
    // This picture never arrives. When the reader stops the loading, the browser gives it up: the only sign of that.
    const picture = new Image();
    picture.onerror = clearLoadingMarks;
    picture.src = `${vemoraUrl}/endlessLoading.png`;
  }, elementLoadingDelay);
}
