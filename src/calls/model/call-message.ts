/** Fields of a conversation message that starts or ends a call. The application changes only `callConnected`. */
export interface CallMessageFields {
  callId?: string;
  /** True if this message starts a one-to-one call. */
  callRequestStart?: boolean;
  /** True if this message starts a group call. */
  groupCallRequestStart?: boolean;
  /** True if this message ends the call with the same `callId`. */
  callRequestEnd?: boolean;
  isAudioCall?: boolean;
  /** True to prefer the video codec VP8. */
  useVP8?: boolean;
  /** Servers through which the connection is established. If missing, those of the page's configuration are used. */
  iceServers?: CallIceServer[];
  /** Version of the signalling in a one-to-one call. Default: 1. */
  version?: 1 | 2;
  /** True if the patient took part in the call. */
  callConnected?: boolean;
  callDuration?: number;
  deviceConfig?: unknown;
  hasRecording?: boolean;
  recordingsReady?: boolean;
  recordings?: CallRecording[];
}

export const isCallStart = ({ callRequestStart, groupCallRequestStart }: CallMessageFields): boolean =>
  Boolean(callRequestStart || groupCallRequestStart);

export interface CallIceServer {
  url: string;
  username?: string;
  credential?: string;
}

export interface CallRecording {
  name: 'caller' | 'callee';
  /** Id of the document that contains the video. */
  imageId: string;
}

/** Data of a call that doesn't use the application's own call screen. */
export interface CallCustomData {
  customVideoLib?: boolean;
  videoRoom?: { url: string; apt?: object };
}

/** Fields that calls add to the card of a message. */
export interface CallCardFields {
  /** True if the card offers to join the call. */
  allowJoinCall?: boolean;
  /** True if the patient took part in the call, false if they missed it. Undefined until the service has answered. */
  callJoined?: boolean;
}
