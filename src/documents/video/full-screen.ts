/** Older names of the function for full screen, for browsers that lack the standard one. `webkitEnterFullscreen` is the
 *  one for iPhones, where only a video can fill the screen, and no other element. */
type OwnNames = HTMLElement & { webkitRequestFullscreen?(): void; webkitEnterFullscreen?(): void };

/** Shows a video in full screen. Browsers allow that only shortly after a press: later, the video plays in its place on
 *  the page. */
export function askForFullScreen(video: HTMLVideoElement): void {
  const own: OwnNames = video;
  if (own.requestFullscreen) own.requestFullscreen().catch(() => {});
  else if (own.webkitRequestFullscreen) own.webkitRequestFullscreen();
  else own.webkitEnterFullscreen?.();
  video.addEventListener('fullscreenchange', () => {
    // Lets the keyboard control the video.
    video.focus({ preventScroll: true });
    // Some browsers lose the scroll position in full screen.
    if (!document.fullscreenElement) video.scrollIntoView({ block: 'nearest' });
  });
}

const UNTIL_LEFT = 500;

/** Calls `then` as soon as `element` isn't in full screen. If the browser hasn't left full screen by itself after
 *  `UNTIL_LEFT` milliseconds, this function ends the full screen. */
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
