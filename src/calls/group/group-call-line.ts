import type { types } from 'mediasoup-client';
import type { RealtimeDatabase } from '../../platform/realtime-database';
import { RawService } from '../../toolkit';
import { MediaServerClient, type PeerConsumers } from './media-server/media-server-client';
import type { CallState, StreamState } from './presence/call-state';
import { CallStateBroadcaster } from './presence/call-state-broadcaster';
import { NetworkMonitor } from './presence/network-monitor';
import { StatMonitor } from './presence/stat-monitor';

interface LineEvents {
  /** tracks of the others */
  received: { peerConsumers: PeerConsumers };
  /** The database is out of reach, and with it everybody. */
  offline: object;
  peercallstate: { peerId: string; callState: CallState };
  peerstreamstate: { peerId: string; streamState: StreamState };
  trackaudiolevel: { audioTrackId: string; audioLevel: number };
  /** Sounds and pictures find their way, or are trying again. */
  way: { isFound: boolean };
  /** nothing can be received */
  failed: { error: unknown };
}

export interface LineOptions {
  database: RealtimeDatabase;
  device: types.Device;
  callId: string;
  myId: string;
  otherPeers: string[];
  isVideoCall: boolean;
}

/** How long sounds and pictures look for their way: Firefox doesn't tell when there is none. */
const PATIENCE = 10_000;
/** before another try */
const REST = 2000;

/** One participant's line to the others: media through the media server, the rest through the database. It begins anew
 *  each time that the database comes back. */
export class GroupCallLine extends RawService<LineEvents> {
  readonly mediaServer: MediaServerClient;
  readonly networkMonitor: NetworkMonitor;
  readonly statMonitor = new StatMonitor();
  readonly #broadcaster: CallStateBroadcaster;
  #tracks?: [MediaStreamTrack, MediaStreamTrack?];
  #streamState = { audio: true, video: true };
  #isStarted = false;
  #isOver = false;
  #isWayFound = false;
  #nextTry?: ReturnType<typeof setTimeout>;

  constructor(options: LineOptions) {
    super();
    const { database, callId, myId, otherPeers } = options;
    this.mediaServer = new MediaServerClient(options);
    this.networkMonitor = new NetworkMonitor(database, callId, myId, otherPeers);
    this.#broadcaster = new CallStateBroadcaster(database, callId, myId, otherPeers);
    this.mediaServer.bind('produce', () => this.#enter());
    this.mediaServer.bind('consume', ({ peerConsumers }) => this.#receive(peerConsumers));
    this.mediaServer.bind('way', ({ isFound }) => this.#onWay(isFound));
    this.mediaServer.bind('newproducer', async ({ peerId, producerId }) =>
      this.#receive(await this.mediaServer.consumeProducer(peerId, producerId)),
    );
    this.networkMonitor.bind('connectionstate', ({ isOnline }) => this.#onConnection(isOnline));
    this.#broadcaster.bind('peercallstate', (state) => {
      // Whoever has just come doesn't know yet what is switched on here.
      if (state.callState.inCall) this.#tellStreamState();
      this.trigger('peercallstate', state);
    });
    this.#broadcaster.bind('peerstreamstate', (state) => this.trigger('peerstreamstate', state));
    this.statMonitor.bind('trackaudiolevel', (level) => this.trigger('trackaudiolevel', level));
    this.statMonitor.listen(this.mediaServer);
  }

  /** The own tracks are there. */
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

  replaceCamera(track: MediaStreamTrack): void {
    if (this.#tracks) this.#tracks[1] = track;
    void this.mediaServer.replaceCamera(track);
  }

  dispose(): void {
    this.#isOver = true;
    clearTimeout(this.#nextTry);
    this.statMonitor.dispose();
    this.mediaServer.dispose().catch((error) => console.error('The media server was not told:', error));
    void this.#broadcaster.leaveCall();
    this.#broadcaster.dispose();
    this.networkMonitor.dispose();
  }

  #onConnection(isOnline: boolean): void {
    const wasStarted = this.#isStarted;
    this.#isStarted = false;
    clearTimeout(this.#nextTry);
    if (isOnline) void this.#start();
    else {
      if (wasStarted) void this.mediaServer.stop();
      this.trigger('offline', {});
    }
  }

  #onWay(isFound: boolean): void {
    this.#isWayFound = isFound;
    this.trigger('way', { isFound });
    clearTimeout(this.#nextTry);
    if (!isFound) this.#nextTry = setTimeout(() => void this.#start(), REST);
  }

  /** Takes both the own tracks and the database: whichever comes last begins. */
  async #start(): Promise<void> {
    if (!this.#tracks || !this.networkMonitor.isOnline || this.#isOver) return;
    this.#isStarted = true;
    this.#isWayFound = false;
    clearTimeout(this.#nextTry);
    try {
      if (!(await this.mediaServer.start(...this.#tracks))) return;
      if (!this.#isWayFound && !this.#isOver) this.#nextTry = setTimeout(() => this.#onWay(false), PATIENCE);
      await this.#enter();
    } catch (error) {
      if (!this.#isOver) this.trigger('failed', { error });
    }
  }

  async #enter(): Promise<void> {
    if (this.#isOver) return;
    await this.#broadcaster.enterCall();
    this.#tellStreamState();
  }

  #receive(peerConsumers: PeerConsumers | undefined): void {
    if (peerConsumers && !this.#isOver) this.trigger('received', { peerConsumers });
  }

  #tellStreamState(): void {
    if (!this.#isOver) void this.#broadcaster.broadcastStreamState(this.#streamState);
  }
}
