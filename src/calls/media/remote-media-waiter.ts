/** Calls `onMedia` when the first audio or video arrives. The empty track arrives long before. */
export function awaitRemoteMedia(track: MediaStreamTrack, onMedia: () => void): () => void {
  track.addEventListener('unmute', onMedia, { once: true });
  return () => track.removeEventListener('unmute', onMedia);
}
