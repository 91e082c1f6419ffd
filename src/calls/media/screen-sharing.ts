import { stopMedia } from './open-own-media';

/** The user's screen in place of the camera's picture. */
export class ScreenSharing {
  stream?: MediaStream;
  #isStarting = false;
  #isOver = false;

  /** `onChange` hears of every beginning and end, also of one outside the application. */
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
      // The user has changed their mind.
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
