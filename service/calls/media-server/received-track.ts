import { randomUUID } from 'node:crypto';
import type { RtpPacket } from 'werift';
import { payloadTypes, receiveParameters, trackName } from './codecs';
import type { MediaLine } from './media-line';
import type { SentTrack } from './sent-track';

/** how extensions are written: each after a byte with its id and its length */
const ONE_BYTE = 0xbede;

let count = 0;

/** A track on its way to one of the others. Pictures wait until they are asked for. */
export class ReceivedTrack {
  readonly id = randomUUID();
  readonly #number = ++count;
  readonly #name = { id: trackName.id, payload: Buffer.from(String(this.#number)) };
  /** Pages keep 1234 for themselves, and refuse a second one. */
  readonly ssrc = 10_000 + this.#number;
  #isPaused: boolean;
  /** Its packets are numbered without gaps, whatever was left out. */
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
      // The meaning of the others was agreed with the sender only.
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
