import { markRaw } from 'vue';
import { texts } from '../../localization';
import { wait } from '../../shell/helpers/wait';
import { segment } from '../../shell/requests/rest-path';
import type { Services } from '../../shell/services';
import { ViewModel } from '../../toolkit';
import type { CallRecording } from '../model/call-message';
import { loadStream } from './load-stream';
import { PairedVideos, type Side } from './paired-videos';

/** Name of the recording that each video shows. The patient ("self") is always the callee, because only doctors
 *  call. */
const RECORDED: Record<Side, CallRecording['name']> = { self: 'callee', other: 'caller' };

type Needs = Pick<Services, 'dialogs' | 'nativeShell' | 'navigation' | 'site' | 'user' | 'viewService'>;

/** Plays the recordings of both sides of a call together. */
export class RecordingViewModel extends ViewModel {
  isRecordingEnded = false;
  isLoading = true;
  /** True once both videos are loaded. */
  isReady = false;
  #videos?: PairedVideos;
  #emptying: (() => void)[] = [];
  #isOver = false;

  constructor(
    private readonly recordings: CallRecording[],
    private readonly services: Needs,
  ) {
    super();
  }

  /** Loads the recordings into the screen's two video elements, and plays them. */
  async start(videos: Record<Side, HTMLVideoElement>): Promise<void> {
    const isAndroid = this.services.nativeShell.device.system === 'android';
    const load = async (side: Side) => {
      const empty = await loadStream(videos[side], this.#addressOf(side), isAndroid);
      if (this.#isOver) empty();
      else this.#emptying.push(empty);
    };
    try {
      await Promise.all([load('self'), load('other')]);
    } catch (error) {
      await this.#leave(error);
      return;
    }
    if (this.#isOver) return;
    const handlers = {
      onLoading: (isLoading: boolean) => {
        this.isLoading = isLoading;
      },
      onEnded: (isEnded: boolean) => {
        this.isRecordingEnded = isEnded;
      },
    };
    const isSafari = this.services.nativeShell.device.browser.startsWith('Safari');
    this.#videos = markRaw(new PairedVideos(videos, handlers, isSafari));
    this.#videos.start();
    this.isReady = true;
    this.isLoading = false;
  }

  playAgain(): void {
    this.#videos?.playAgain();
  }

  override dispose(): void {
    this.#isOver = true;
    this.#videos?.end();
    for (const empty of this.#emptying.splice(0)) empty();
    super.dispose();
  }

  async #leave(error: unknown): Promise<void> {
    const { dialogs, viewService } = this.services;
    if (this.#isOver) return;
    viewService.leave(this);
    await wait(1000);
    void dialogs.showMessage(error);
  }

  /** Returns the address of a recording. The address contains the user's private key, so it must never be logged or
   *  reported. */
  #addressOf(side: Side): string {
    const { site, user } = this.services;
    const recording = this.recordings.find(({ name }) => name === RECORDED[side]);
    if (!recording) throw texts.generalError;
    const key = user.getUserPrivateKey() ?? '';
    return `${site.apiRoot}videoClipFile${segment(user.id)}${segment(recording.imageId)}${segment(key)}/`;
  }
}
