/*
 * Matches requests to a media server with the responses that come back as database records. The
 * named methods all go through `request`, which stores a new `MediaServerRequest` in `requests`
 * and then runs it. `#read` gets the records added under `callbackRef`, finds the request by its
 * `requestId`, removes it from the map and hands it the message. A record without a `requestId` is
 * taken as an event, and `newProducer` is passed on to the handlers of `newproducer`.
 */
import type { types } from 'mediasoup-client';
import type { RealtimeDatabase } from '../../../platform/realtime-database';
import { RawService } from '../../../toolkit';
import { MediaServerRequest, type RequestChannel } from './media-server-request';
import type { MediaServerRequests, NewProducer, RequestName } from './media-server-requests';

/**
 * Looks the type up by request name, so that the compiler rejects, for example, the payload of
 * `produce` in a request for `pauseProducer` where the two differ.
 */
type Payload<Name extends RequestName> = MediaServerRequests[Name]['payload'];
type Answer<Name extends RequestName> = Promise<MediaServerRequests[Name]['answer']>;

/** Record written by the media server: a response has a `requestId`, an event has its name in `event`. */
interface ServerRecord {
  sender?: string;
  requestId?: string;
  event?: string;
  message?: { error?: unknown; participantId?: string; producerId?: string; kind?: types.MediaKind };
}

/** Sends a participant's requests to the media server through the database, and receives the responses. */
export class MediaServerSignalling extends RawService<{ newproducer: NewProducer }> implements RequestChannel {
  readonly id = crypto.randomUUID();
  /**
   * Path at which this instance listens. It contains the random `id`, so a second instance for the
   * same participant and call doesn't read the records meant for the first.
   */
  readonly callbackRef: string;
  readonly requests = new Map<string, MediaServerRequest>();
  readonly #stopListening: () => void;

  constructor(
    readonly database: RealtimeDatabase,
    readonly callId: string,
    readonly participantId: string,
  ) {
    super();
    this.callbackRef = `${callId}/${this.id}/${participantId}`;
    // Needs `callbackRef`, so it comes after that assignment. Listening begins here, before a
    // caller can send the first request.
    this.#stopListening = database.onChildAdded(this.callbackRef, (record) =>
      this.#read(record as ServerRecord | null),
    );
  }

  request<Name extends RequestName>(name: Name, payload?: Payload<Name>): Answer<Name> {
    const request = new MediaServerRequest(this);
    // Stored before `run`, so that a response finds its request however soon it arrives.
    this.requests.set(request.requestId, request);
    return request.run(name, payload);
  }

  getRouterRtpCapabilities(): Answer<'getRouterRtpCapabilities'> {
    return this.request('getRouterRtpCapabilities');
  }

  createProducerTransport(): Answer<'createProducerTransport'> {
    return this.request('createProducerTransport');
  }

  createConsumerTransport(): Answer<'createConsumerTransport'> {
    return this.request('createConsumerTransport', { forceTcp: false });
  }

  connectProducerTransport(payload: Payload<'connectProducerTransport'>): Answer<'connectProducerTransport'> {
    return this.request('connectProducerTransport', payload);
  }

  connectConsumerTransport(payload: Payload<'connectConsumerTransport'>): Answer<'connectConsumerTransport'> {
    return this.request('connectConsumerTransport', payload);
  }

  produce(payload: Payload<'produce'>): Answer<'produce'> {
    return this.request('produce', payload);
  }

  consume(payload: Payload<'consume'>): Answer<'consume'> {
    return this.request('consume', payload);
  }

  resumeConsumer(participantId: string, consumerId: string): Answer<'resumeConsumer'> {
    return this.request('resumeConsumer', { participantId, consumerId });
  }

  pauseConsumer(participantId: string, consumerId: string): Answer<'pauseConsumer'> {
    return this.request('pauseConsumer', { participantId, consumerId });
  }

  resumeProducer(producerId: string): Answer<'resumeProducer'> {
    return this.request('resumeProducer', { producerId });
  }

  pauseProducer(producerId: string): Answer<'pauseProducer'> {
    return this.request('pauseProducer', { producerId });
  }

  /** Cancels all open requests. Their promises never settle. */
  clear(): void {
    for (const request of this.requests.values()) request.cancel();
    // A response that still arrives for a cancelled request finds no entry here and is only
    // logged.
    this.requests.clear();
  }

  dispose(): void {
    this.clear();
    this.#stopListening();
  }

  #read(record: ServerRecord | null): void {
    // A record without a message is ignored entirely, even if it has a `requestId`: its request
    // then stays open in the map.
    if (!record?.message) return;
    const { sender, requestId, event, message } = record;
    if (requestId) {
      const request = this.requests.get(requestId);
      // Each request takes one response. A second record with the same `requestId` is logged and
      // goes no further.
      this.requests.delete(requestId);
      if (request) request.onResponse(message);
      else console.log('Nobody waits for this answer of the media server', sender, requestId);
    } else if (event === 'newProducer') {
      const { participantId, producerId, kind } = message;
      this.trigger('newproducer', { peerId: participantId!, producerId: producerId!, kind: kind! });
    } else console.log('The media server said something unknown', sender, event);
  }
}
