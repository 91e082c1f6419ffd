import type { Kind } from './codecs';
import { MediaLine } from './media-line';
import { ReceivedTrack } from './received-track';
import { lostPictures, SentTrack } from './sent-track';

export interface SendRequest {
  kind: Kind;
  rtpParameters: { encodings: { ssrc: number }[] };
}

/** A page in a call, with the tracks that it sends and receives. */
export class Participant {
  readonly sent = new Map<string, SentTrack>();
  readonly received = new Map<string, ReceivedTrack>();
  #sending?: MediaLine;
  #receiving?: MediaLine;
  #isGone = false;

  constructor(
    readonly id: string,
    /** path in the database where the page reads replies */
    readonly callbackRef: string,
  ) {}

  /** Returns whether nothing has arrived from the page since `time`, because it was closed or is out of reach. Returns
   *  false for a page that has no connection yet. */
  isSilentSince(time: number): boolean {
    const lines = [this.#sending, this.#receiving].filter((line) => line !== undefined);
    return lines.length > 0 && lines.every(({ heardAt }) => heardAt < time);
  }

  async openSending(): Promise<MediaLine> {
    const line = await this.#open();
    this.#sending = line;
    line.onRtp = (packet) => {
      for (const track of this.sent.values()) if (track.ssrc === packet.header.ssrc) track.take(packet);
    };
    return line;
  }

  async openReceiving(): Promise<MediaLine> {
    const line = await this.#open();
    this.#receiving = line;
    line.onOpen = () => {
      for (const { source } of this.received.values()) source.askForPicture();
    };
    line.onRtcp = (packets) => {
      const lost = lostPictures(packets);
      for (const { source, ssrc } of this.received.values()) if (lost.includes(ssrc)) source.askForPicture();
    };
    return line;
  }

  send({ kind, rtpParameters }: SendRequest): SentTrack {
    const track = new SentTrack(this.id, kind, rtpParameters.encodings[0]!.ssrc, this.#sending!);
    this.sent.set(track.id, track);
    return track;
  }

  receive(source: SentTrack): ReceivedTrack {
    const track = new ReceivedTrack(source, this.#receiving!);
    this.received.set(track.id, track);
    return track;
  }

  close(): void {
    this.#isGone = true;
    for (const track of this.received.values()) track.close();
    this.#sending?.close();
    this.#receiving?.close();
  }

  async #open(): Promise<MediaLine> {
    const line = await MediaLine.open();
    if (!this.#isGone) return line;
    line.close();
    throw new Error('The participant has left.');
  }
}
