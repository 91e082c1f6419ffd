import type { types } from 'mediasoup-client';

/** Received tracks by participant, then by consumer id. */
export type PeerConsumers = Record<string, Record<string, { consumerId: string; track: MediaStreamTrack }>>;

/** What one start has made of the line to the media server. It ends as a whole. */
export class MediaSession {
  sendTransport?: types.Transport;
  recvTransport?: types.Transport;
  audioProducer?: types.Producer;
  videoProducer?: types.Producer;
  consumers: types.Consumer[] = [];
  /** tracks of the others that nobody was told of yet */
  received: PeerConsumers = {};
  /** everything that was there to receive at the start */
  firstConsume?: Promise<unknown>;
  isClosed = false;
  /** resolves when it ends */
  readonly closed: Promise<void>;
  #onClose!: () => void;

  constructor() {
    this.closed = new Promise((resolve) => {
      this.#onClose = resolve;
    });
  }

  /** Takes what was just made, or ends it at once when the session is over: it took a while to make. */
  keep<Part extends { close(): void }>(part: Part): Part {
    if (this.isClosed) part.close();
    return part;
  }

  close(): void {
    this.isClosed = true;
    this.audioProducer?.close();
    this.videoProducer?.close();
    for (const consumer of this.consumers) consumer.close();
    for (const transport of [this.recvTransport, this.sendTransport]) {
      transport?.removeAllListeners();
      transport?.close();
    }
    this.#onClose();
  }
}
