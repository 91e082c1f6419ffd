import type Hls from 'hls.js';
import type { ErrorData } from 'hls.js';
import { markRaw } from 'vue';
import { texts } from '../../localization';
import { segment } from '../../shell/requests/rest-path';
import type { Services } from '../../shell/services';
import type { ImageRecord } from '../model/image-record';
import { afterFullScreen, askForFullScreen } from './full-screen';

const STREAM_TYPE = 'application/vnd.apple.mpegurl';

export type VideoServices = Pick<Services, 'dialogs' | 'moduleService' | 'site' | 'user' | 'viewService'>;

/** the player whose video is running; there is never more than one */
let playing: VideoPlayer | undefined;

/** Plays a stored video on the current screen, until the user goes back or starts another video. */
export class VideoPlayer {
  readonly #privateKey: string;
  #video?: HTMLVideoElement;
  #hls?: Hls;
  #endListening?: () => void;
  /** element that had the focus before the video */
  #pressed?: Element | null;

  constructor(
    private readonly services: VideoServices,
    privateKey?: string,
  ) {
    markRaw(this);
    this.#privateKey = privateKey ?? services.user.getUserPrivateKey() ?? '';
  }

  /** Plays a video in `container`, by default in the place for this video on the current screen. */
  async play(record: Pick<ImageRecord, '_id'>, container = this.#findContainer(record)): Promise<void> {
    playing?.stop();
    playing = this;
    const { moduleService, viewService } = this.services;
    const view = viewService.getCurrentViewElementId();
    this.#endListening = moduleService.bind('onNavigateBackViewEvent', ({ oldView }) => {
      if (oldView === view) this.stop();
    });
    this.#pressed = document.activeElement;
    const video = this.#show(container);
    const LoadedHls = await import('hls.js/light').then((module) => module.default).catch(() => undefined);
    // During the import, the user may have gone back or chosen another video.
    if (this.#video !== video) return;
    const address = this.#addressOf(record);
    if (!LoadedHls) this.#fail(texts.offlineModeMessage);
    else if (LoadedHls.isSupported()) this.#stream(LoadedHls, video, address);
    else if (video.canPlayType(STREAM_TYPE)) this.#playItself(video, address);
    else this.#fail(texts.videoError);
  }

  stop(): void {
    const [video, hls] = [this.#video, this.#hls];
    this.#endListening?.();
    this.#video = undefined;
    this.#hls = undefined;
    if (playing === this) playing = undefined;
    if (!video) return;
    video.pause();
    afterFullScreen(video, () => {
      hls?.destroy();
      video.removeAttribute('src');
      video.load();
      const hadFocus = document.activeElement === video;
      video.remove();
      if (hadFocus && this.#pressed instanceof HTMLElement) this.#pressed.focus();
    });
  }

  #show(container: Element | null | undefined): HTMLVideoElement {
    const video = Object.assign(document.createElement('video'), {
      controls: true,
      playsInline: true,
      width: 300,
      height: 240,
      tabIndex: 0,
    });
    // A call takes over the sound of all other videos on the page. This attribute prevents that for this video.
    video.dataset.skiprtc = 'true';
    video.addEventListener('error', () => this.#video === video && this.stop(), { once: true });
    this.#video = video;
    container?.append(video);
    video.scrollIntoView({ block: 'nearest' });
    return video;
  }

  #stream(LoadedHls: typeof Hls, video: HTMLVideoElement, address: string): void {
    const hls = new LoadedHls({ enableWorker: false });
    this.#hls = hls;
    hls.on(LoadedHls.Events.ERROR, (_event, data) => {
      if (this.#hls === hls) this.#fail(failureOf(data));
    });
    hls.on(LoadedHls.Events.MANIFEST_PARSED, () => {
      this.#start(video);
      video.scrollIntoView({ block: 'nearest' });
    });
    hls.loadSource(address);
    hls.attachMedia(video);
    askForFullScreen(video);
  }

  #playItself(video: HTMLVideoElement, address: string): void {
    video.addEventListener('error', () => void this.services.dialogs.showMessage(texts.videoErrorMessage), {
      once: true,
    });
    video.autoplay = true;
    video.src = address;
    askForFullScreen(video);
  }

  /** Starts the video. An error is ignored: if the browser refuses to play without another press, the user can press
   *  "Play" in the video's controls. */
  #start(video: HTMLVideoElement): void {
    video.play().catch(() => {});
  }

  #fail(text: string | undefined): void {
    this.stop();
    void this.services.dialogs.showMessage(text);
  }

  /** Returns the address of the video's stream. It contains the private key, so it must never be logged or reported. */
  #addressOf({ _id }: Pick<ImageRecord, '_id'>): string {
    const { site, user } = this.services;
    return `${site.apiRoot}videoClipFile${segment(user.id)}${segment(_id)}${segment(this.#privateKey)}/`;
  }

  #findContainer({ _id }: Pick<ImageRecord, '_id'>): Element | null {
    return document.querySelector(`${this.services.viewService.getCurrentViewElementId()} .video-container-${_id}`);
  }
}

/** Returns the message for a failed stream, or nothing if the stream has only stalled. */
function failureOf({ details, response }: ErrorData): string | undefined {
  if (details === 'bufferStalledError') return;
  if (response?.code === 0) return texts.offlineModeMessage;
  return response?.code === 404 ? texts.videoDeletedLabel : texts.generalError;
}
