/** What a conversation message carries when it starts or ends a call. Of these the application changes only
 *  `callConnected`. */
export interface CallMessageFields {
  callId?: string;
  /** a one-to-one call starts */
  callRequestStart?: boolean;
  /** a group call starts */
  groupCallRequestStart?: boolean;
  /** the call with this `callId` has ended */
  callRequestEnd?: boolean;
  isAudioCall?: boolean;
  /** prefer this video codec */
  useVP8?: boolean;
  /** missing: those of the page's configuration */
  iceServers?: CallIceServer[];
  /** signalling of a one-to-one call; missing: 1 */
  version?: 1 | 2;
  /** the patient was in the call */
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
  /** document that holds the video */
  imageId: string;
}

/** Calls outside the own call screen. */
export interface CallCustomData {
  customVideoLib?: boolean;
  videoRoom?: { url: string; apt?: object };
}

/** What the call side adds to a message on the screen. */
export interface CallCardFields {
  /** offers to join */
  allowJoinCall?: boolean;
  /** Was in the call, so it wasn't missed. Nothing while only the service knows. */
  callJoined?: boolean;
}
