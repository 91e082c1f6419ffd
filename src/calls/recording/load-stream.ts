import type Hls from 'hls.js';
import { texts } from '../../localization';

const STREAM_TYPE = 'application/vnd.apple.mpegurl';

/** Loads a recording into the video element. Resolves with a function that unloads it, once it can be played.
 *  Rejects with an error message for the user. */
export async function loadStream(video: HTMLVideoElement, address: string, isAndroid: boolean): Promise<() => void> {
  const LoadedHls = await import('hls.js/light').then(
    (module) => module.default,
    () => undefined,
  );
  if (!LoadedHls) throw texts.offlineModeMessage;
  if (LoadedHls.isSupported()) return byLibrary(LoadedHls, video, address);
  if (video.canPlayType(STREAM_TYPE) && !isAndroid) return byBrowser(video, address);
  throw texts.recordingNotSupported;
}

function byLibrary(LoadedHls: typeof Hls, video: HTMLVideoElement, address: string): Promise<() => void> {
  return new Promise((resolve, reject) => {
    const hls = new LoadedHls({ enableWorker: false });
    hls.once(LoadedHls.Events.MANIFEST_PARSED, () => resolve(() => hls.destroy()));
    hls.on(LoadedHls.Events.ERROR, (_event, { response }) => {
      if (response?.code === 0) reject(texts.offlineModeMessage);
      else reject(response?.code === 404 ? texts.videoDeletedLabel : texts.generalError);
    });
    hls.loadSource(address);
    hls.attachMedia(video);
  });
}

function byBrowser(video: HTMLVideoElement, address: string): Promise<() => void> {
  return new Promise((resolve, reject) => {
    const empty = () => {
      video.removeAttribute('src');
      video.load();
    };
    video.addEventListener('loadeddata', () => resolve(empty), { once: true });
    video.addEventListener('error', () => reject(texts.generalError), { once: true });
    video.src = address;
  });
}
