/** A track is announced long before it has something to show. Tells once, when it does; answers the function that stops
 *  waiting. */
export function awaitRemoteMedia(track: MediaStreamTrack, onMedia: () => void): () => void {
  track.addEventListener('unmute', onMedia, { once: true });
  return () => track.removeEventListener('unmute', onMedia);
}
