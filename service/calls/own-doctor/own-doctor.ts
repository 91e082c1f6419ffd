import { existsSync } from 'node:fs';
import type { MediaStreamTrack as Track } from 'werift';
import { portraitOf } from '../../features/pictures';
import type { Database } from '../database';
import { RecordSide } from '../doctor-page/record-side';
import { filmOfPortrait, playFilm, readFilm } from './film';
import { OwnDatabase } from './own-database';

export interface OwnCall {
  callId: string;
  doctorId: string;
  /** name of the voice recording, such as "woman-en" */
  voice: string;
  isAudioCall?: boolean;
}

const PACKET = 1100;
/** First byte of a VP8 packet: `FIRST` if a frame begins in the packet, `LATER` if the packet continues a frame. */
const [FIRST, LATER] = [Buffer.of(0x10), Buffer.of(0)];

const recordings = new URL('../../demo/files/call/', import.meta.url);
const recording = (name: string) => {
  const file = new URL(`${name}.ivf`, recordings);
  return existsSync(file) ? readFilm(file) : undefined;
};

/** Joins a call as a demo doctor, with a moving portrait and a few spoken sentences. Resolves with a function that
 *  leaves the call. */
export async function joinCall(database: Database, call: OwnCall): Promise<() => void> {
  const { MediaStream, MediaStreamTrack, RTCPeerConnection, RtpHeader, RtpPacket } = await import('werift');
  const [sound, picture] = [new MediaStreamTrack({ kind: 'audio' }), new MediaStreamTrack({ kind: 'video' })];
  const senderOf = (track: Track) => {
    // Each track has a counter of its own, because a gap in the numbers would look like a lost packet.
    let count = 0;
    return (timestamp: number, payload: Buffer, marker = false) => {
      const header = new RtpHeader({ payloadType: 96, sequenceNumber: count++ & 0xffff, timestamp, marker });
      track.writeRtp(new RtpPacket(header, payload));
    };
  };
  const [sendSound, sendPicture] = [senderOf(sound), senderOf(picture)];

  const voice = recording(call.voice) ?? recording('woman-en')!;
  // A doctor without a recording is shown by their portrait, and without a portrait by another doctor's recording.
  const portrait = () => portraitOf(call.doctorId).then(({ bytes }) => filmOfPortrait(bytes));
  const film = recording(call.doctorId) ?? portrait().catch(() => recording('5f0000000000000000000001')!);
  const ownDatabase = new OwnDatabase(database);
  const side = new RecordSide({
    callId: call.callId,
    database: ownDatabase,
    stream: new MediaStream(call.isAudioCall ? [sound] : [sound, picture]) as never,
    createConnection: () =>
      new RTCPeerConnection({ iceServers: [], iceAdditionalHostAddresses: ['127.0.0.1'], iceUseIpv6: false }) as never,
    onPicture() {},
    onState: (state) => state === 'connected' && void begin(),
  });

  let stopFilms = () => {};
  /** Plays the film from its beginning. Called only when the connection is open, because a receiver can't start in the
   *  middle of a video. */
  async function begin(): Promise<void> {
    const frames = await film;
    stopFilms();
    const endings = [
      playFilm(voice, (bytes, time) => sendSound(time * 48, bytes)),
      playFilm(frames, (bytes, time) => {
        for (let at = 0; at < bytes.length; at += PACKET) {
          const part = bytes.subarray(at, at + PACKET);
          sendPicture(time * 90, Buffer.concat([at ? LATER : FIRST, part]), at + PACKET >= bytes.length);
        }
      }),
    ];
    stopFilms = () => {
      for (const end of endings) end();
    };
  }

  side.start();
  return () => {
    stopFilms();
    ownDatabase.close();
    void side.leave();
  };
}
