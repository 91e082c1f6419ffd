import type Hls from 'hls.js';
import { texts } from '../../localization';
import { Backoff } from '../../shell/helpers/backoff';

const STREAM_TYPE = 'application/vnd.apple.mpegurl';

/** Resolves with a function that unloads the recording. Rejects with an error message for the user. */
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
  const { ERROR, FRAG_LOADED, MANIFEST_PARSED } = LoadedHls.Events;
  const hls = new LoadedHls({ enableWorker: false });
  const pause = new Backoff();
  const end = () => {
    pause.stop();
    hls.destroy();
  };
  return new Promise((resolve, reject) => {
    let canPlay = false;
    hls.once(MANIFEST_PARSED, () => {
      canPlay = true;
      resolve(end);
    });
    hls.on(ERROR, (_event, { fatal, response }) => {
      if (!canPlay) {
        end();
        if (response?.code === 0) reject(texts.offlineModeMessage);
        else reject(response?.code === 404 ? texts.videoDeletedLabel : texts.generalError);
      } else if (fatal) {
        // The library has given up after its own attempts, so loading starts again after a growing pause (backoff).
        void pause.wait().then(() => hls.startLoad());
      }
    });
    hls.on(FRAG_LOADED, () => {
      pause.reset();
      // Browsers may suspend a paused video that has run out of data, and then never raise `canplay` again. Setting the
      // video's time wakes it.
      const { currentTime, paused, readyState } = video;
      if (paused && readyState < video.HAVE_FUTURE_DATA) video.currentTime = currentTime;
    });
    hls.loadSource(address);
    hls.attachMedia(video);
  });
}

function byBrowser(video: HTMLVideoElement, address: string): Promise<() => void> {
  const pause = new Backoff();
  return new Promise((resolve, reject) => {
    let canPlay = false;
    const onError = async () => {
      if (!canPlay) {
        reject(texts.generalError);
        return;
      }
      const { currentTime } = video;
      await pause.wait();
      video.load();
      video.currentTime = currentTime;
    };
    const end = () => {
      pause.stop();
      video.removeEventListener('error', onError);
      video.removeAttribute('src');
      video.load();
    };
    video.addEventListener('error', onError);
    video.addEventListener('loadeddata', () => {
      canPlay = true;
      pause.reset();
      resolve(end);
    });
    video.src = address;
  });
}
