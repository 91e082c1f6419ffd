/** Whether somebody is in the call. Times are the writer's clock in milliseconds. */
export interface CallState {
  inCall: boolean;
  timestamp: number;
}

/** What somebody lets the others hear and see. */
export interface StreamState {
  audio: boolean;
  video: boolean;
  timestamp: number;
}

/** How participants tell each other. */
export type CallStateRecord =
  | { sender: string; broadcast: 'callstate'; message: CallState }
  | { sender: string; broadcast: 'streamstate'; message: StreamState };
