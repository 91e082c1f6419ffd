import { randomUUID } from 'node:crypto';
import type { RtpPacket } from 'werift';
import { payloadTypes, receiveParameters, trackName } from './codecs';
import type { MediaLine } from './media-line';
import type { SentTrack } from './sent-track';

/** Profile of RTP header extensions that have one byte for id and length. */
const ONE_BYTE = 0xbede;

let count = 0;

/** Track of another participant, as the media server sends it to one receiver. Videos are paused until the receiver
 *  asks for them. */
export class ReceivedTrack {
  readonly id = randomUUID();
  readonly #number = ++count;
  readonly #name = { id: trackName.id, payload: Buffer.from(String(this.#number)) };
  /** Identifies the track's packets. The number is greater than 10,000, because browsers use 1234 themselves and
   *  would refuse it. */
  readonly ssrc = 10_000 + this.#number;
  #isPaused: boolean;
  /** Sequence number of the last packet that was sent. After a pause, the numbers go on from here. */
  #last = 0;
  #shift?: number;

  constructor(
    readonly source: SentTrack,
    private readonly line: MediaLine,
  ) {
    this.#isPaused = source.kind === 'video';
    source.receivers.add(this);
  }

  get description() {
    const { id, source } = this;
    const rtpParameters = receiveParameters(source.kind, this.#number, this.ssrc);
    return { id, producerId: source.id, kind: source.kind, rtpParameters };
  }

  pause(isPaused: boolean): void {
    this.#isPaused = isPaused;
    this.#shift = undefined;
    if (!isPaused) this.source.askForPicture();
  }

  send({ header, payload }: RtpPacket): void {
    if (this.#isPaused) return;
    this.#shift ??= this.#last + 1 - header.sequenceNumber;
    const sequenceNumber = (header.sequenceNumber + this.#shift) & 0xffff;
    this.#last = sequenceNumber;
    const changed = Object.assign(Object.create(Object.getPrototypeOf(header)), header, {
      sequenceNumber,
      ssrc: this.ssrc,
      payloadType: payloadTypes[this.source.kind],
      // The packet gets only one header extension, which tells the receiver to which track the packet belongs. The
      // sender's own extensions are left out, because the receiver hasn't agreed to them and could misread them.
      extensions: [this.#name],
      extensionProfile: ONE_BYTE,
      csrc: [],
      csrcLength: 0,
      padding: false,
      paddingSize: 0,
    });
    this.line.sendRtp({ header: changed, payload } as RtpPacket);
  }

  close(): void {
    this.source.receivers.delete(this);
  }
}
