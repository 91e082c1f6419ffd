import type { Services } from '../../shell/services';
import { openOwnMedia, stopMedia } from './open-own-media';

interface Handlers {
  /** A device was disconnected in the middle of the call. */
  onLost(kind: 'audio' | 'video'): void;
}

/** The user's microphone and camera during a call. Whatever was switched on by it is off after `end`, also what the user
 *  allows only later. */
export class OwnMedia {
  stream?: MediaStream;
  #isOver = false;

  constructor(
    private readonly isAudioCall: boolean,
    private readonly services: Pick<Services, 'nativeShell' | 'reports'>,
    private readonly handlers: Handlers,
  ) {}

  /** Nothing when the call ended meanwhile. */
  async open(): Promise<MediaStream | undefined> {
    if (this.#isOver) return;
    const stream = await openOwnMedia({ isAudioCall: this.isAudioCall }, this.services);
    if (this.#isOver) {
      stopMedia(stream);
      return;
    }
    this.stream = stream;
    for (const track of stream.getTracks()) this.#watch(track);
    return stream;
  }

  enable(kind: 'audio' | 'video', isEnabled: boolean): void {
    for (const track of this.stream?.getTracks() ?? []) if (track.kind === kind) track.enabled = isEnabled;
  }

  get hasCamera(): boolean {
    return this.stream?.getVideoTracks().some(({ readyState }) => readyState === 'live') ?? false;
  }

  /** After it was disconnected. Answers its track; nothing when the call ended meanwhile. */
  async reopenCamera(): Promise<MediaStreamTrack | undefined> {
    const stream = await navigator.mediaDevices.getUserMedia({ video: true });
    if (this.#isOver) {
      stopMedia(stream);
      return;
    }
    const track = stream.getVideoTracks()[0]!;
    // Two presses bring two.
    for (const old of this.stream!.getVideoTracks()) {
      old.stop();
      this.stream!.removeTrack(old);
    }
    this.stream!.addTrack(track);
    this.#watch(track);
    return track;
  }

  end(): void {
    this.#isOver = true;
    stopMedia(this.stream);
    this.stream = undefined;
  }

  /** The event doesn't come for tracks that the page stops itself. */
  #watch(track: MediaStreamTrack): void {
    track.addEventListener('ended', () => this.handlers.onLost(track.kind as 'audio' | 'video'), { once: true });
  }
}
