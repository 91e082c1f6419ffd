export const PlayStatus = { loading: 0, playing: 1, paused: 2, stopped: 3 } as const;

export interface PlayState {
  status: (typeof PlayStatus)[keyof typeof PlayStatus];
  /** seconds played; the whole length while it loads and once it has stopped */
  duration: number;
}
