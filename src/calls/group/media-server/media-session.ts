import type { types } from 'mediasoup-client';

/** Received tracks by participant, then by consumer id. */
export type PeerConsumers = Record<string, Record<string, { consumerId: string; track: MediaStreamTrack }>>;

/** Connections and tracks that one run of `MediaServerClient.start` has created. They are closed together. */
export class MediaSession {
  sendTransport?: types.Transport;
  recvTransport?: types.Transport;
  audioProducer?: types.Producer;
  videoProducer?: types.Producer;
  consumers: types.Consumer[] = [];
  /** Received tracks that `MediaServerClient` hasn't reported yet with its event `consume`. */
  received: PeerConsumers = {};
  /** When the user joins a call, other participants may already be sending sound and video. This promise resolves when
   *  their tracks have been received. If they can't be received, it resolves as well. */
  firstConsume?: Promise<unknown>;
  isClosed = false;
  /** Resolves when the session is closed. */
  readonly closed: Promise<void>;
  #onClose!: () => void;

  constructor() {
    this.closed = new Promise((resolve) => {
      this.#onClose = resolve;
    });
  }

  /** Returns `part`, a connection or track that was just created. If the session was closed in the meantime, `part` is
   *  closed as well. */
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
