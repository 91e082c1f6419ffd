/** Whether a participant is in the call. `timestamp` is in milliseconds by the sender's clock. */
export interface CallState {
  inCall: boolean;
  timestamp: number;
}

/** Whether a participant's microphone and camera are on. */
export interface StreamState {
  audio: boolean;
  video: boolean;
  timestamp: number;
}

/** Record in the database with which a participant announces their `CallState` or `StreamState` to the others. */
export type CallStateRecord =
  | { sender: string; broadcast: 'callstate'; message: CallState }
  | { sender: string; broadcast: 'streamstate'; message: StreamState };
