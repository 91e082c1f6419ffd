import type { types } from 'mediasoup-client';
import type { RealtimeDatabase } from '../../platform/realtime-database';
import { RawService } from '../../toolkit';
import { type Direction, MediaServerClient, type WayState } from './media-server/media-server-client';
import type { PeerConsumers } from './media-server/media-session';
import type { CallState, StreamState } from './presence/call-state';
import { CallStateBroadcaster } from './presence/call-state-broadcaster';
import { NetworkMonitor } from './presence/network-monitor';
import { StatMonitor } from './presence/stat-monitor';

interface LineEvents {
  /** Triggered with new audio and video tracks of other participants. */
  received: { peerConsumers: PeerConsumers };
  /** Triggered when the connection to the database is lost, and at the start if there is none yet. The participants
   *  exchange their messages about the call through this database, so none of them can be reached then. */
  offline: object;
  peercallstate: { peerId: string; callState: CallState };
  peerstreamstate: { peerId: string; streamState: StreamState };
  trackaudiolevel: { audioTrackId: string; audioLevel: number };
  /** Triggered when audio and video get through (`isFound` is true), or when their connection is interrupted and being
   *  restored. */
  way: { isFound: boolean };
  /** Triggered when connecting to the media server has failed, so that nothing can be received. */
  failed: { error: unknown };
}

export interface LineOptions {
  database: RealtimeDatabase;
  device: types.Device;
  callId: string;
  myId: string;
  otherPeers: string[];
  isVideoCall: boolean;
  /** Whether the microphone and the camera are on when the call begins. */
  isOn: Pick<StreamState, 'audio' | 'video'>;
}

/** Time-out in milliseconds for connecting to the media server. Needed because Firefox reports no error if it finds no
 *  route to the server. */
const PATIENCE = 10_000;
/** Delay in milliseconds before the next attempt to connect. */
const REST = 2000;

/** The user's connection to a group call. It works only while the page is connected to the real-time database, because
 *  the page sends its requests to the media server by writing them into this database. */
export class GroupCallLine extends RawService<LineEvents> {
  readonly mediaServer: MediaServerClient;
  readonly networkMonitor: NetworkMonitor;
  readonly statMonitor = new StatMonitor();
  readonly #broadcaster: CallStateBroadcaster;
  #tracks?: [MediaStreamTrack, MediaStreamTrack?];
  readonly #streamState: LineOptions['isOn'];
  #isStarted = false;
  #isOver = false;
  /** Running time-outs, one for each direction (send, receive) that is connecting or interrupted. */
  readonly #searches = new Map<Direction, ReturnType<typeof setTimeout>>();
  #nextTry?: ReturnType<typeof setTimeout>;

  constructor(options: LineOptions) {
    super();
    const { database, callId, isOn, myId, otherPeers } = options;
    this.#streamState = isOn;
    this.mediaServer = new MediaServerClient(options);
    this.networkMonitor = new NetworkMonitor(database, callId, myId, otherPeers);
    this.#broadcaster = new CallStateBroadcaster(database, callId, myId, otherPeers);
    this.mediaServer.bind('produce', () => this.#enter());
    this.mediaServer.bind('consume', (received) => this.trigger('received', received));
    this.mediaServer.bind('way', ({ direction, state }) => this.#onWay(direction, state));
    this.mediaServer.bind('newproducer', ({ peerId, producerId }) => {
      void this.mediaServer.consumeProducer(peerId, producerId);
    });
    this.networkMonitor.bind('connectionstate', ({ isOnline }) => this.#onConnection(isOnline));
    this.#broadcaster.bind('peercallstate', (state) => {
      // A participant who has just joined doesn't know yet whether the user's microphone and camera are on.
      if (state.callState.inCall) this.#tellStreamState();
      this.trigger('peercallstate', state);
    });
    this.#broadcaster.bind('peerstreamstate', (state) => this.trigger('peerstreamstate', state));
    this.statMonitor.bind('trackaudiolevel', (level) => this.trigger('trackaudiolevel', level));
    this.statMonitor.listen(this.mediaServer);
  }

  /** Starts sending and receiving as soon as the database is reachable. */
  start(audioTrack: MediaStreamTrack, videoTrack?: MediaStreamTrack): void {
    this.#tracks = [audioTrack, videoTrack];
    void this.#start();
  }

  toggleMicrophone(isOn: boolean): void {
    this.#streamState.audio = isOn;
    void this.mediaServer.toggleMicrophone(isOn);
    this.#tellStreamState();
  }

  toggleCamera(isOn: boolean): void {
    this.#streamState.video = isOn;
    void this.mediaServer.toggleCamera(isOn);
    this.#tellStreamState();
  }

  /** Sends the track of a microphone or camera that was connected again or replaced. */
  async replaceTrack(track: MediaStreamTrack): Promise<void> {
    if (this.#tracks) this.#tracks[track.kind === 'audio' ? 0 : 1] = track;
    // `replaceTrack` resolves with false if no track of this kind was sent until now. Only a new start can add one.
    if (!(await this.mediaServer.replaceTrack(track))) await this.#start();
  }

  /** Leaves the call. If `isTaken`, nobody is told, because the user continues the call on another device. */
  dispose(isTaken = false): void {
    this.#isOver = true;
    this.#stopSearching();
    this.statMonitor.dispose();
    this.mediaServer.dispose(isTaken).catch((error) => console.error('The media server was not told:', error));
    if (!isTaken) void this.#broadcaster.leaveCall();
    this.#broadcaster.dispose();
    this.networkMonitor.dispose();
  }

  #onConnection(isOnline: boolean): void {
    const wasStarted = this.#isStarted;
    this.#isStarted = false;
    this.#stopSearching();
    if (isOnline) void this.#start();
    else {
      if (wasStarted) void this.mediaServer.stop();
      this.trigger('offline', {});
    }
  }

  #onWay(direction: Direction, state: WayState): void {
    clearTimeout(this.#searches.get(direction));
    this.#searches.delete(direction);
    if (state === 'searching' || state === 'interrupted') {
      const giveUp = () => this.#onWay(direction, 'lost');
      this.#searches.set(direction, setTimeout(giveUp, PATIENCE));
    } else if (state === 'lost') {
      clearTimeout(this.#nextTry);
      this.#nextTry = setTimeout(() => void this.#start(), REST);
    }
    if (state === 'interrupted' || state === 'lost') this.trigger('way', { isFound: false });
    else if (state === 'found' && !this.#searches.size) this.trigger('way', { isFound: true });
  }

  #stopSearching(): void {
    clearTimeout(this.#nextTry);
    for (const search of this.#searches.values()) clearTimeout(search);
    this.#searches.clear();
  }

  async #start(): Promise<void> {
    if (!this.#tracks || !this.networkMonitor.isOnline || this.#isOver) return;
    this.#isStarted = true;
    this.#stopSearching();
    try {
      if (await this.mediaServer.start(...this.#tracks)) await this.#enter();
    } catch (error) {
      if (!this.#isOver) this.trigger('failed', { error });
    }
  }

  async #enter(): Promise<void> {
    if (this.#isOver) return;
    await this.#broadcaster.enterCall();
    this.#tellStreamState();
  }

  #tellStreamState(): void {
    if (!this.#isOver) void this.#broadcaster.broadcastStreamState(this.#streamState);
  }
}
