/** Some browsers have it only under their own names; phones of Apple only for videos. */
type OwnNames = HTMLElement & { webkitRequestFullscreen?(): void; webkitEnterFullscreen?(): void };

/** Only a press allows it. When that was too long ago the video plays in its place. */
export function askForFullScreen(video: HTMLVideoElement): void {
  const own: OwnNames = video;
  if (own.requestFullscreen) own.requestFullscreen().catch(() => {});
  else if (own.webkitRequestFullscreen) own.webkitRequestFullscreen();
  else own.webkitEnterFullscreen?.();
  video.addEventListener('fullscreenchange', () => {
    // Nothing else is there for the keyboard, and afterwards browsers have forgotten its place.
    video.focus({ preventScroll: true });
    if (!document.fullscreenElement) video.scrollIntoView({ block: 'nearest' });
  });
}

const UNTIL_LEFT = 500;

/** Runs `then` once this element doesn't fill the screen any more: at once if it never did. */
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
