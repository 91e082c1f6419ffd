/** Calls `onMedia` once, when the first audio or video arrives on `track`. The event for a new track isn't enough,
 *  because it comes long before. Returns a function that stops waiting. */
export function awaitRemoteMedia(track: MediaStreamTrack, onMedia: () => void): () => void {
  track.addEventListener('unmute', onMedia, { once: true });
  return () => track.removeEventListener('unmute', onMedia);
}
