import { stopMedia } from './open-own-media';

/** Shares the user's screen, which replaces the camera's video. */
export class ScreenSharing {
  stream?: MediaStream;
  #isStarting = false;
  #isOver = false;

  /** `onChange` is called at each start and end, even if the user stops sharing in the browser's own controls. */
  constructor(private readonly onChange: (isActive: boolean) => void) {}

  static get isPossible(): boolean {
    return typeof navigator.mediaDevices?.getDisplayMedia === 'function';
  }

  get track(): MediaStreamTrack | undefined {
    return this.stream?.getVideoTracks()[0];
  }

  async start(): Promise<void> {
    if (this.#isStarting || this.stream) return;
    this.#isStarting = true;
    try {
      const wish = { video: { cursor: 'always' } as MediaTrackConstraints };
      const stream = await navigator.mediaDevices.getDisplayMedia(wish);
      if (this.#isOver) {
        stopMedia(stream);
        return;
      }
      this.stream = stream;
      this.track?.addEventListener('ended', () => this.stop(), { once: true });
      this.onChange(true);
    } catch {
      // The user has cancelled the browser's dialog.
      this.onChange(false);
    } finally {
      this.#isStarting = false;
    }
  }

  stop(): void {
    if (!this.stream) return;
    stopMedia(this.stream);
    this.stream = undefined;
    if (!this.#isOver) this.onChange(false);
  }

  end(): void {
    this.#isOver = true;
    this.stop();
  }
}
