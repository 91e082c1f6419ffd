/*
 * Turns the events of a peer connection, its streams and its tracks into database records. The
 * constructor attaches the listeners through `#listen`, which also stores how to remove each one,
 * and further listeners are added when a track or stream arrives. Everything to be logged ends in
 * `log`, which writes only while `isConnected` is true and `dispose` hasn't been called.
 */
import type { RealtimeDatabase } from '../../platform/realtime-database';
import type { SignalPayload } from '../signalling/signal-envelopes';
import { connectionSnapshot, streamSnapshot, trackSnapshot, withoutPasswords } from './snapshots';

/** Number of log records that this page has written so far, for all connections together. */
let written = 0;

interface LogFacts {
  callId: string;
  userId: string;
}

/** Event that reports a whole stream instead of a single track. Only some browsers still raise it. */
type StreamEvent = Event & { stream: MediaStream };

/** Logs the events of one connection. Records that can't be written are dropped,
 *  so that logging never disturbs the call. */
export class WebrtcLogger {
  /**
   * Functions that each remove one listener, including those added later for tracks and streams.
   */
  #endings: (() => void)[] = [];

  constructor(
    private database: RealtimeDatabase | undefined,
    private isConnected: boolean,
    pc: RTCPeerConnection,
    private readonly facts: LogFacts,
  ) {
    // The snapshot is taken inside the handler, so it shows the connection as it is at the time of
    // the event.
    const onState = (event: string, type: string) =>
      this.#listen(pc, event, () => this.log(type, connectionSnapshot(pc)));
    onState('connectionstatechange', 'onConnectionStateChange');
    onState('iceconnectionstatechange', 'onIceConnectionStateChange');
    onState('icegatheringstatechange', 'onIceGatheringStateChange');
    onState('negotiationneeded', 'onNegotiationNeeded');
    this.#listen<StreamEvent>(pc, 'addstream', ({ stream }) => {
      this.log('onAddStream', { stream: streamSnapshot(stream), connection: connectionSnapshot(pc) });
      this.#follow(stream);
    });
    this.#listen<StreamEvent>(pc, 'removestream', ({ stream }) =>
      this.log('onRemoveStream', { stream: streamSnapshot(stream), connection: connectionSnapshot(pc) }),
    );
    this.#listen<RTCTrackEvent>(pc, 'track', ({ track }) => {
      this.log('onTrack', { track: trackSnapshot(track), connection: connectionSnapshot(pc) });
      // `TRACK_EVENTS` is declared below the class. That works because it is read only when a
      // track arrives, after the module has been loaded.
      for (const [event, type] of TRACK_EVENTS) this.#listen(track, event, () => this.log(type, trackSnapshot(track)));
    });
  }

  setConnected(isConnected: boolean): void {
    this.isConnected = isConnected;
  }

  logSignalling(payload: SignalPayload): void {
    this.log('signalling', payload);
  }

  logError(error: unknown): void {
    // Anything can be thrown, not only an `Error`. The string 'x' gives `err` 'x' with `message`
    // and `stack` null, and null itself is logged as null.
    const { message = null, stack = null } = (error ?? {}) as Partial<Error>;
    this.log('error', error ? { err: String(error), message, stack } : error);
  }

  logMethod(method: string): void {
    this.log('method', { method });
  }

  log(type: string, data: unknown): void {
    // Comes before the counter is raised, so records dropped here leave no gap in `eventIndex`.
    if (!this.database || !this.isConnected) return;
    // Catches what fails at once, such as data with circular references that can't be turned into
    // JSON. A write that fails later is caught at the promise.
    try {
      const record = {
        type,
        ...this.facts,
        eventIndex: ++written,
        timestamp: Date.now(),
        data: withoutPasswords(data),
      };
      this.database.push(crypto.randomUUID(), record).catch((error) => console.warn(error));
    } catch (error) {
      console.warn(error);
    }
  }

  dispose(): void {
    // `splice(0)` empties the list while returning its content, so a second `dispose` finds
    // nothing to remove.
    for (const end of this.#endings.splice(0)) end();
    // Without a database, `log` ignores later calls, even if `setConnected(true)` still comes.
    this.database = undefined;
    this.isConnected = false;
  }

  #follow(stream: MediaStream): void {
    for (const [event, type] of STREAM_EVENTS)
      this.#listen<MediaStreamTrackEvent>(stream, event, ({ track, target }) =>
        this.log(type, { track: trackSnapshot(track), target: connectionSnapshot(target) }),
      );
  }

  #listen<Raised extends Event>(target: EventTarget, event: string, handler: (event: Raised) => void): void {
    target.addEventListener(event, handler as (event: Event) => void);
    // Has to pass the same function that was added, otherwise the browser removes nothing.
    this.#endings.push(() => target.removeEventListener(event, handler as (event: Event) => void));
  }
}

/**
 * Pairs of the browser's event name and the `type` of the log record.
 */
const TRACK_EVENTS = [
  ['ended', 'onTrackEnded'],
  ['mute', 'onTrackMute'],
  ['unmute', 'onTrackUnmute'],
] as const;
const STREAM_EVENTS = [
  ['addtrack', 'onStreamAddTrack'],
  ['removetrack', 'onStreamRemoveTrack'],
] as const;
