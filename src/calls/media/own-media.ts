import type { Services } from '../../shell/services';
import { mediaProblemText, openOwnMedia, stopMedia } from './open-own-media';

type Kind = 'audio' | 'video';

interface Handlers {
  /** A device was disconnected in the middle of the call. */
  onLost(kind: Kind): void;
  /** It is there again, or another in its place. */
  onReopened(track: MediaStreamTrack): void;
}

/** The user's microphone and camera during a call. Whatever was switched on by it is off after `end`, also what the user
 *  allows only later. */
export class OwnMedia {
  stream?: MediaStream;
  #isOver = false;

  constructor(
    private readonly isAudioCall: boolean,
    private readonly services: Pick<Services, 'dialogs' | 'nativeShell' | 'reports'>,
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

  enable(kind: Kind, isEnabled: boolean): void {
    for (const track of this.stream?.getTracks() ?? []) if (track.kind === kind) track.enabled = isEnabled;
  }

  hasLost(kind: Kind): boolean {
    return this.stream?.getTracks().some((track) => track.kind === kind && track.readyState === 'ended') ?? false;
  }

  /** After it was disconnected. Answers whether it is there again; if not, the user reads why. */
  async reopen(kind: Kind): Promise<boolean> {
    try {
      const stream = await navigator.mediaDevices.getUserMedia({ [kind]: true });
      if (this.#isOver) {
        stopMedia(stream);
        return false;
      }
      const track = stream.getTracks()[0]!;
      // Two presses bring two.
      for (const old of this.stream!.getTracks().filter((one) => one.kind === kind)) {
        old.stop();
        this.stream!.removeTrack(old);
      }
      this.stream!.addTrack(track);
      this.#watch(track);
      this.handlers.onReopened(track);
      return true;
    } catch (error) {
      if (!this.#isOver) void this.services.dialogs.showMessage(mediaProblemText(error, kind === 'audio'));
      return false;
    }
  }

  end(): void {
    this.#isOver = true;
    stopMedia(this.stream);
    this.stream = undefined;
  }

  /** The event doesn't come for tracks that the page stops itself. */
  #watch(track: MediaStreamTrack): void {
    track.addEventListener('ended', () => this.handlers.onLost(track.kind as Kind), { once: true });
  }
}
