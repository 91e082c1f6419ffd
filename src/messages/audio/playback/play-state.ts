export const PlayStatus = { loading: 0, playing: 1, paused: 2, stopped: 3 } as const;

export interface PlayState {
  status: (typeof PlayStatus)[keyof typeof PlayStatus];
  /** Played time in seconds. While the message is loading or stopped, this is its whole length. */
  duration: number;
}
