export type Side = 'self' | 'other';

interface Player {
  video: HTMLVideoElement;
  isPlaying: boolean;
  /** True if the video can't be played yet, because data is missing. */
  isWaiting: boolean;
  /** Queue in which `play()` and `pause()` run one after the other. Without it, a `pause()` that follows too early
   *  would make `play()` fail. */
  turns: Promise<unknown>;
}

interface Handlers {
  onLoading(isLoading: boolean): void;
  onEnded(isEnded: boolean): void;
}

/** Largest accepted difference between the two videos in seconds. */
const TOLERANCE = 0.2;

/** Plays the two recordings of a call in sync: "other" leads and has the controls, "self" follows. */
export class PairedVideos {
  readonly #players: Record<Side, Player>;
  #isEnded = false;
  /** True if the page, and not the patient, has paused the videos. Only then does `tryPlay` resume them. */
  #isHeld = false;
  readonly #endings: (() => void)[] = [];

  constructor(
    videos: Record<Side, HTMLVideoElement>,
    private readonly handlers: Handlers,
    /** If true, the video "other" keeps playing while `syncVideos` moves the video "self" to the same position. If
     *  false, "other" is paused until "self" is there. */
    private readonly jumpsWhilePlaying: boolean,
  ) {
    const playerOf = (video: HTMLVideoElement): Player => ({
      video,
      isPlaying: false,
      isWaiting: false,
      turns: Promise.resolve(),
    });
    this.#players = { self: playerOf(videos.self), other: playerOf(videos.other) };
  }

  start(): void {
    const { other, self } = this.#players;
    this.#on('other', 'play', () => {
      this.#setEnded(false);
      this.handlers.onLoading(false);
      if (self.isWaiting) {
        this.pauseVideo('self');
        this.pauseVideo('other');
      } else this.playVideo('self');
    });
    this.#on('other', 'pause', () => {
      other.isPlaying = false;
      if (!self.isWaiting) this.pauseVideo('self', true);
    });
    this.#on('other', 'timeupdate', () => this.syncVideos());
    this.#on('other', 'volumechange', () => {
      self.video.volume = other.video.volume;
      self.video.muted = other.video.muted;
    });
    this.#listen('self', 'other');
    this.#listen('other', 'self');
    this.playVideo('other');
    this.playVideo('self');
  }

  playVideo(side: Side): void {
    const player = this.#players[side];
    if (this.#isEnded || player.isPlaying) return;
    if (side === 'other') this.#isHeld = false;
    player.isPlaying = true;
    this.#next(player, () => player.video.play());
  }

  pauseVideo(side: Side, isQuiet = false): void {
    const player = this.#players[side];
    if (!player.isPlaying) return;
    if (!isQuiet) this.handlers.onLoading(true);
    if (side === 'other') this.#isHeld = true;
    player.isPlaying = false;
    this.#next(player, () => player.video.pause());
  }

  tryPlay(): void {
    const { other, self } = this.#players;
    if (other.isWaiting || self.isWaiting) return;
    if (!this.#isHeld) {
      this.handlers.onLoading(false);
      return;
    }
    this.playVideo('self');
    this.playVideo('other');
  }

  playAgain(): void {
    for (const player of Object.values(this.#players)) {
      player.video.currentTime = 0;
      player.isPlaying = false;
    }
    this.#setEnded(false);
    this.#isHeld = true;
    this.tryPlay();
  }

  syncVideos(): void {
    const { other, self } = this.#players;
    if (self.isWaiting || Math.abs(self.video.currentTime - other.video.currentTime) <= TOLERANCE) return;
    if (!this.jumpsWhilePlaying) this.pauseVideo('other');
    self.video.currentTime = other.video.currentTime;
  }

  end(): void {
    for (const end of this.#endings.splice(0)) end();
    for (const { video } of Object.values(this.#players)) video.pause();
  }

  #listen(side: Side, partnerSide: Side): void {
    const [player, partner] = [this.#players[side], this.#players[partnerSide]];
    this.#on(side, 'canplay', () => {
      if (this.#isEnded) return;
      player.isWaiting = false;
      this.tryPlay();
    });
    this.#on(side, 'waiting', () => {
      player.isWaiting = true;
      this.pauseVideo(partnerSide);
    });
    // After an error, such as a lost connection, `loadStream` loads the video again. Both videos wait until then.
    this.#on(side, 'error', () => {
      this.#isHeld ||= player.isPlaying;
      player.isPlaying = false;
      player.isWaiting = true;
      this.pauseVideo(partnerSide);
    });
    this.#on(side, 'playing', () => {
      if (partner.isPlaying) this.handlers.onLoading(false);
      player.isPlaying = true;
      this.playVideo(partnerSide);
    });
    this.#on(side, 'ended', () => {
      this.handlers.onLoading(false);
      if (this.#isEnded) return;
      this.#setEnded(true);
      partner.video.currentTime = partner.video.duration || 0;
    });
  }

  #setEnded(isEnded: boolean): void {
    this.#isEnded = isEnded;
    this.handlers.onEnded(isEnded);
  }

  #on(side: Side, event: keyof HTMLMediaElementEventMap, handler: () => void): void {
    const { video } = this.#players[side];
    video.addEventListener(event, handler);
    this.#endings.push(() => video.removeEventListener(event, handler));
  }

  /** Adds `turn`, which plays or pauses the video, to the queue. Errors are ignored: if the browser refuses to play,
   *  the user can press the video's own controls. */
  #next(player: Player, turn: () => unknown): void {
    player.turns = player.turns.then(turn).catch(() => {});
  }
}
