import { randomUUID } from 'node:crypto';
import type { RtpPacket } from 'werift';
import type { Kind } from './codecs';
import type { MediaLine } from './media-line';
import type { ReceivedTrack } from './received-track';

/** Track that a participant sends, with its receivers. */
export class SentTrack {
  readonly id = randomUUID();
  readonly receivers = new Set<ReceivedTrack>();
  isPaused = false;

  constructor(
    readonly participantId: string,
    readonly kind: Kind,
    readonly ssrc: number,
    private readonly line: MediaLine,
  ) {}

  take(packet: RtpPacket): void {
    if (!this.isPaused) for (const receiver of this.receivers) receiver.send(packet);
  }

  /** Asks the sender for a key frame, because a new receiver can't start in the middle of a video. */
  askForPicture(): void {
    if (this.kind !== 'video') return;
    const request = Buffer.alloc(12);
    request.writeUInt16BE(0x81ce, 0);
    request.writeUInt16BE(2, 2);
    request.writeUInt32BE(1, 4);
    request.writeUInt32BE(this.ssrc, 8);
    this.line.sendRtcp(request);
  }
}

const PAYLOAD_FEEDBACK = 206;
const PICTURE_LOST = 1;

/** A page that has lost part of a video asks for a complete picture (key frame), from which it can go on. Returns the
 *  ids (SSRC) of the tracks for which `packets` contain such a request. */
export function lostPictures(packets: Buffer): number[] {
  const lost: number[] = [];
  for (let at = 0; at + 12 <= packets.length; at += 4 * (packets.readUInt16BE(at + 2) + 1))
    if (packets[at + 1] === PAYLOAD_FEEDBACK && (packets[at]! & 31) === PICTURE_LOST)
      lost.push(packets.readUInt32BE(at + 8));
  return lost;
}
