/** Calls `onMedia` once when the first audio or video arrives on a track: tracks are announced long before
 *  that. Returns a function that stops waiting. */
export function awaitRemoteMedia(track: MediaStreamTrack, onMedia: () => void): () => void {
  track.addEventListener('unmute', onMedia, { once: true });
  return () => track.removeEventListener('unmute', onMedia);
}
