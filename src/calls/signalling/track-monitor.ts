/** how long the doctor's picture and sound may stay away */
const PATIENCE = 15_000;

/** Watches the doctor's tracks. When they stay silent the connection is dead, whatever it says of itself. One timer serves
 *  them all: the call has one connection. */
export class TrackMonitor {
  readonly #tracks = new Map<string, MediaStreamTrack>();
  readonly #onMute = () => this.enqueueConnectionCheckTimeout();
  readonly #onUnmute = () => this.deleteConnectionCheckTimeout();
  #timer?: ReturnType<typeof setTimeout>;

  constructor(private viewModel?: { terminateConnection(): void }) {}

  /** Answers false for a track that it watches already. */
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
