import type { Services } from '../../shell/services';
import { mediaProblemText, openOwnMedia, stopMedia } from './open-own-media';

type Kind = 'audio' | 'video';

interface Handlers {
  /** Called when a microphone or camera was disconnected during the call. */
  onLost(kind: Kind): void;
  /** Called when the device was connected again, or when another one has replaced it. */
  onReopened(track: MediaStreamTrack): void;
}

/** The user's microphone and camera during a call. After `end` both are off, even
 *  if the user allows their use only later. */
export class OwnMedia {
  stream?: MediaStream;
  #isOver = false;

  constructor(
    private readonly isAudioCall: boolean,
    private readonly services: Pick<Services, 'dialogs' | 'nativeShell' | 'reports'>,
    private readonly handlers: Handlers,
  ) {}

  /** Opens the devices. Resolves with undefined if the call has ended in the meantime. */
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

  /** Opens the microphone or camera again after it was disconnected. Resolves with whether that worked. */
  async reopen(kind: Kind): Promise<boolean> {
    try {
      const stream = await navigator.mediaDevices.getUserMedia({ [kind]: true });
      if (this.#isOver) {
        stopMedia(stream);
        return false;
      }
      const track = stream.getTracks()[0]!;
      for (const old of this.stream!.getTracks().filter((one) => one.kind === kind)) {
        // If the user presses the button twice quickly, the device is opened twice. The track from the first press is
        // then still using the device, so it is stopped before the new track takes its place.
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

  /** Calls `onLost` when the track's device is disconnected. If the page itself stops the track, the browser doesn't
   *  raise `ended`. */
  #watch(track: MediaStreamTrack): void {
    track.addEventListener('ended', () => this.handlers.onLost(track.kind as Kind), { once: true });
  }
}
