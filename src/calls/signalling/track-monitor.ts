/** Time-out in milliseconds for the doctor's audio and video to come back. */
const PATIENCE = 15_000;

/** Closes a connection whose sound or picture is gone for too long, even if its state is "connected". */
export class TrackMonitor {
  readonly #tracks = new Map<string, MediaStreamTrack>();
  readonly #onMute = () => this.enqueueConnectionCheckTimeout();
  readonly #onUnmute = () => this.deleteConnectionCheckTimeout();
  #timer?: ReturnType<typeof setTimeout>;

  constructor(private viewModel?: { terminateConnection(): void }) {}

  /** Returns false if the track is already being watched. */
  startMonitor(track: MediaStreamTrack): boolean {
    if (this.#tracks.has(track.id)) return false;
    this.#tracks.set(track.id, track);
    track.addEventListener('mute', this.#onMute);
    track.addEventListener('unmute', this.#onUnmute);
    if (track.muted) this.enqueueConnectionCheckTimeout();
    return true;
  }

  stopMonitor(track: MediaStreamTrack): void {
    track.removeEventListener('mute', this.#onMute);
    track.removeEventListener('unmute', this.#onUnmute);
  }

  enqueueConnectionCheckTimeout(): void {
    this.deleteConnectionCheckTimeout();
    this.#timer = setTimeout(() => this.viewModel?.terminateConnection(), PATIENCE);
  }

  deleteConnectionCheckTimeout(): void {
    clearTimeout(this.#timer);
  }

  dispose(): void {
    for (const track of this.#tracks.values()) this.stopMonitor(track);
    this.viewModel = undefined;
    this.deleteConnectionCheckTimeout();
  }
}
