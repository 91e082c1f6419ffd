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
    // Lets the keyboard control the video.
    video.focus({ preventScroll: true });
    // Some browsers lose the scroll position in full screen.
    if (!document.fullscreenElement) video.scrollIntoView({ block: 'nearest' });
  });
}

const UNTIL_LEFT = 500;

/** Calls `then` as soon as `element` isn't in full screen, which takes at most `UNTIL_LEFT` milliseconds. */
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
