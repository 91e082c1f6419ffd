import type { types } from 'mediasoup-client';
import type { RealtimeDatabase } from '../../../platform/realtime-database';
import { RawService } from '../../../toolkit';
import type { NewProducer, ProducerInfo } from './media-server-requests';
import { MediaServerSignalling } from './media-server-signalling';
import { MediaSession, type PeerConsumers } from './media-session';
import { type ReceiveStats, withAudioLevels } from './receive-stats';

/** Direction of a media connection. Sending and receiving use separate connections. */
export type Direction = types.Transport['direction'];
export type WayState = 'searching' | 'found' | 'interrupted' | 'lost';

const wayStates: Partial<Record<types.ConnectionState, WayState>> = {
  connected: 'found',
  disconnected: 'interrupted',
  failed: 'lost',
};

interface ClientEvents {
  newproducer: NewProducer;
  /** Triggered when the user's own tracks are about to be sent. */
  produce: object;
  /** Triggered when there are new tracks of other participants. Each track is reported only once. If an old track were
   *  reported again, the listener would use it in place of the participant's newer track. */
  consume: { peerConsumers: PeerConsumers };
  /** Triggered when the state of a connection to the media server changes. There is one connection for sending and one
   *  for receiving. */
  way: { direction: Direction; state: WayState };
}

interface ClientOptions {
  database: RealtimeDatabase;
  device: types.Device;
  callId: string;
  myId: string;
  otherPeers: string[];
  isVideoCall: boolean;
}

/** Time-out in milliseconds for closing the last session: a media server that
 *  doesn't respond must not block the next start. */
const CLOSE_TIMEOUT = 10_000;

const print = (error: unknown): void => console.error('Media server:', error);

/** Client of a group call's media server: sends the user's microphone and
 *  camera, and receives the tracks of the others. */
export class MediaServerClient extends RawService<ClientEvents> {
  readonly signalling: MediaServerSignalling;
  #session?: MediaSession;
  #loading?: Promise<void>;
  /** The user's last choice for each track. Late responses to earlier choices are ignored. */
  readonly #isOn = new WeakMap<types.Producer, boolean>();

  constructor(private readonly options: ClientOptions) {
    super();
    const { database, callId, myId } = options;
    this.signalling = new MediaServerSignalling(database, callId, myId);
    this.signalling.bind('newproducer', (producer) => this.trigger('newproducer', producer));
  }

  /** Resolves with false if `start` or `stop` is called in the meantime. */
  async start(audioTrack: MediaStreamTrack, videoTrack?: MediaStreamTrack): Promise<boolean> {
    const cleared = this.clear();
    const session = new MediaSession();
    this.#session = session;
    const begin = async () => {
      await cleared;
      await this.#send(session, [audioTrack, ...(this.options.isVideoCall && videoTrack ? [videoTrack] : [])]);
      await this.#receive(session);
      return !session.isClosed;
    };
    return Promise.race([begin(), session.closed.then(() => false)]);
  }

  stop(): Promise<void> {
    return this.clear();
  }

  /** Ends the session and the signalling. `isTaken` is true if the session now belongs to another device of the user.
   *  The media server is then not asked to close it. */
  async dispose(isTaken = false): Promise<void> {
    this.signalling.unbind('newproducer');
    if (isTaken) this.#session?.close();
    else await this.clear();
    this.signalling.dispose();
  }

  /** Ends the session, even one that is still starting, and asks the media server to close it. */
  async clear(): Promise<void> {
    this.#session?.close();
    this.#session = undefined;
    this.signalling.clear();
    let timer: ReturnType<typeof setTimeout> | undefined;
    const timeout = new Promise((resolve) => {
      timer = setTimeout(resolve, CLOSE_TIMEOUT);
    });
    await Promise.race([this.signalling.request('close').catch(print), timeout]);
    clearTimeout(timer);
  }

  async getRecvStats(): Promise<ReceiveStats | undefined> {
    const { recvTransport } = this.#session ?? {};
    if (!recvTransport || recvTransport.closed) return;
    return withAudioLevels(await recvTransport.getStats());
  }

  toggleMicrophone(isOn: boolean): Promise<void> {
    return this.#toggle(this.#session?.audioProducer, isOn);
  }

  toggleCamera(isOn: boolean): Promise<void> {
    return this.#toggle(this.#session?.videoProducer, isOn);
  }

  /** Sends `track` in place of the current track of the same kind (audio or video). Resolves with false if no track of
   *  this kind is being sent. */
  async replaceTrack(track: MediaStreamTrack): Promise<boolean> {
    const { audioProducer, videoProducer } = this.#session ?? {};
    const producer = track.kind === 'audio' ? audioProducer : videoProducer;
    await producer?.replaceTrack({ track }).catch(print);
    return Boolean(producer);
  }

  resumeConsumer(participantId: string, consumerId: string): Promise<object> {
    return this.signalling.resumeConsumer(participantId, consumerId);
  }

  /** Pauses a track only at the media server, because a video paused in the browser is black when it resumes. */
  pauseConsumer(participantId: string, consumerId: string): Promise<object> {
    return this.signalling.pauseConsumer(participantId, consumerId);
  }

  /** Receives a track that a participant begins to send during the call, unless `start` receives it anyway. */
  async consumeProducer(participantId: string, producerId: string): Promise<void> {
    const session = this.#session;
    if (!session?.firstConsume) return;
    await session.firstConsume;
    if (session.consumers.some((consumer) => consumer.producerId === producerId)) return;
    await this.#consume(session, [{ participantId, producerId }]);
  }

  async #send(session: MediaSession, tracks: MediaStreamTrack[]): Promise<void> {
    const { signalling } = this;
    try {
      await this.#load(session);
      const options = await signalling.createProducerTransport();
      const transport = session.keep(this.options.device.createSendTransport(options));
      if (session.isClosed) return;
      session.sendTransport = transport;
      transport.on('connect', ({ dtlsParameters }, done, fail) => {
        this.trigger('way', { direction: 'send', state: 'searching' });
        signalling.connectProducerTransport({ dtlsParameters }).then(done, failing(fail));
      });
      transport.on('produce', ({ kind, rtpParameters }, done, fail) => {
        const payload = { transportId: transport.id, kind, rtpParameters };
        signalling.produce(payload).then(({ id }) => done({ id }), failing(fail));
      });
      transport.on('connectionstatechange', (state) => {
        if (state === 'connecting') this.trigger('produce', {});
        this.#tellWay(transport, state);
      });
      const live = tracks.filter(({ readyState }) => readyState !== 'ended');
      // The tracks mustn't stop with this connection, because they are sent again after a reconnect.
      const produce = (track: MediaStreamTrack) =>
        transport.produce({ track, stopTracks: false, zeroRtpOnPause: true });
      for (const producer of await Promise.all(live.map(produce)))
        session[`${producer.kind}Producer` as const] = session.keep(producer);
    } catch (error) {
      // A user who can't send can still hear and see the others.
      if (!session.isClosed) print(error);
    }
  }

  async #load(session: MediaSession): Promise<void> {
    const { device } = this.options;
    const routerRtpCapabilities = await this.signalling.getRouterRtpCapabilities();
    if (device.loaded || session.isClosed) return;
    this.#loading ??= device.load({ routerRtpCapabilities }).finally(() => {
      this.#loading = undefined;
    });
    await this.#loading;
  }

  async #receive(session: MediaSession): Promise<void> {
    if (session.isClosed) return;
    const { signalling } = this;
    const options = await signalling.createConsumerTransport();
    const transport = session.keep(this.options.device.createRecvTransport(options));
    if (session.isClosed) return;
    session.recvTransport = transport;
    transport.on('connect', ({ dtlsParameters }, done, fail) => {
      this.trigger('way', { direction: 'recv', state: 'searching' });
      signalling.connectConsumerTransport({ transportId: transport.id, dtlsParameters }).then(done, fail);
    });
    const everything = this.options.otherPeers.map((participantId) => ({ participantId, producerId: '*' }));
    session.firstConsume = this.#consume(session, everything);
    transport.on('connectionstatechange', (state) => {
      this.#tellWay(transport, state);
      this.#tellReceived(session);
    });
  }

  #tellWay(transport: types.Transport, connectionState: types.ConnectionState): void {
    if (connectionState === 'failed') transport.close();
    const state = wayStates[connectionState];
    if (state) this.trigger('way', { direction: transport.direction, state });
  }

  /** Reports received tracks once the connection for receiving is established: nothing can be heard before. */
  #tellReceived(session: MediaSession): void {
    const { received, recvTransport } = session;
    if (recvTransport?.connectionState !== 'connected' || !Object.keys(received).length) return;
    session.received = {};
    this.trigger('consume', { peerConsumers: received });
  }

  async #consume(session: MediaSession, producerInfos: ProducerInfo[]): Promise<void> {
    try {
      const { rtpCapabilities } = this.options.device;
      const answer = await this.signalling.consume({ producerInfos, rtpCapabilities });
      if (session.isClosed) return;
      // Receives all tracks at the same time: one after another, they would leave the user in silence for seconds.
      const consuming = Object.entries(answer).flatMap(([participantId, consumers]) =>
        Object.values(consumers).map(async ({ id, producerId, kind, rtpParameters }) => {
          const consumer = session.keep(await session.recvTransport!.consume({ id, producerId, kind, rtpParameters }));
          session.consumers.push(consumer);
          const { track } = consumer;
          session.received[participantId] = { ...session.received[participantId], [id]: { consumerId: id, track } };
        }),
      );
      await Promise.all(consuming);
      if (!session.isClosed) this.#tellReceived(session);
    } catch (error) {
      if (session.isClosed) return;
      print(error);
      // A track that the browser has refused remains part of each later
      // negotiation, so the whole connection must be replaced.
      if (error instanceof DOMException) this.trigger('way', { direction: 'recv', state: 'lost' });
    }
  }

  async #toggle(producer: types.Producer | undefined, isOn: boolean): Promise<void> {
    if (!producer) return console.warn('Nothing is sent yet.');
    this.#isOn.set(producer, isOn);
    try {
      if (isOn) await this.signalling.resumeProducer(producer.id);
      else await this.signalling.pauseProducer(producer.id);
      if (producer.closed || this.#isOn.get(producer) !== isOn) return;
      if (isOn) producer.resume();
      else producer.pause();
    } catch (error) {
      print(error);
    }
  }
}

const failing = (fail: (error: Error) => void) => (error: Error) => {
  print(error);
  fail(error);
};
