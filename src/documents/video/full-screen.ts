/** Functions for full screen in browsers that lack the standard one. iPhones can show only videos in full screen. */
type OwnNames = HTMLElement & { webkitRequestFullscreen?(): void; webkitEnterFullscreen?(): void };

/** Shows a video in full screen. Browsers allow that only shortly after a press: later, the video plays in its place on
 *  the page. */
export function askForFullScreen(video: HTMLVideoElement): void {
  const own: OwnNames = video;
  if (own.requestFullscreen) own.requestFullscreen().catch(() => {});
  else if (own.webkitRequestFullscreen) own.webkitRequestFullscreen();
  else own.webkitEnterFullscreen?.();
  video.addEventListener('fullscreenchange', () => {
    // Gives the video the focus, so that the keyboard controls it in full screen. After full screen, some browsers have
    // lost the scroll position, so the video is scrolled back into view.
    video.focus({ preventScroll: true });
    if (!document.fullscreenElement) video.scrollIntoView({ block: 'nearest' });
  });
}

const UNTIL_LEFT = 500;

/** Runs `then` when `element` has left full screen, or immediately if it isn't in full screen. If the element is still
 *  in full screen after `UNTIL_LEFT` milliseconds, ends full screen. */
export function afterFullScreen(element: Element, then: () => void): void {
  if (document.fullscreenElement !== element) {
    then();
    return;
  }
  element.addEventListener('fullscreenchange', then, { once: true });
  setTimeout(() => {
    if (document.fullscreenElement === element) void document.exitFullscreen();
  }, UNTIL_LEFT);
}
