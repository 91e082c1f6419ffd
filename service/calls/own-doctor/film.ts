import { readFileSync } from 'node:fs';
import sharp from 'sharp';

const FILE_HEAD = 32;
const FRAME_HEAD = 12;

interface Frame {
  /** milliseconds since the start of the film */
  time: number;
  bytes: Buffer;
}

/** Reads an IVF recording, which is a list of encoded frames, each with its time. */
export function readFilm(file: URL): Frame[] {
  const bytes = readFileSync(file);
  const frames: Frame[] = [];
  for (let at = FILE_HEAD; at < bytes.length; ) {
    const end = at + FRAME_HEAD + bytes.readUInt32LE(at);
    frames.push({ time: Number(bytes.readBigUInt64LE(at + 4)), bytes: bytes.subarray(at + FRAME_HEAD, end) });
    at = end;
  }
  return frames;
}

/** Time in milliseconds after which the picture and the voice both start again from their beginning. They start at the
 *  same moment, so that in a film of a speaking doctor the movement of the lips fits the voice. */
const ROUND = 12_000;
const SIZE = { width: 640, height: 800 };
const [FRAMES, FRAME_TIME] = [24, 125];
/** Number of bytes before the picture in a WebP file: "RIFF", a size, "WEBP", "VP8 " and another size, of 4 bytes
 *  each. */
const WEBP_HEAD = 20;

/** Creates a film from a portrait, in which the person seems to breathe. A WebP picture contains a complete VP8 frame,
 *  so no video encoder is needed. */
export async function filmOfPortrait(portrait: Buffer): Promise<Frame[]> {
  const breath = Array.from({ length: FRAMES }, async (_, index) => {
    const scale = 1.03 - 0.03 * Math.cos((2 * Math.PI * index) / FRAMES);
    const [width, height] = [SIZE.width, SIZE.height].map((length) => Math.round(length * scale)) as [number, number];
    const place = { left: Math.floor((width - SIZE.width) / 2), top: height - SIZE.height, ...SIZE };
    const picture = sharp(portrait).resize(width, height).extract(place).removeAlpha().webp({ quality: 60 });
    return (await picture.toBuffer()).subarray(WEBP_HEAD);
  });
  const pictures = await Promise.all(breath);
  return Array.from({ length: ROUND / FRAME_TIME }, (_, index) => ({
    time: index * FRAME_TIME,
    bytes: pictures[index % FRAMES]!,
  }));
}

/** Plays a film in a loop. Returns a function that stops it. */
export function playFilm(frames: Frame[], show: (bytes: Buffer, time: number) => void): () => void {
  const start = Date.now();
  let timer: ReturnType<typeof setTimeout>;
  const play = (count: number) => {
    const { bytes, time } = frames[count % frames.length]!;
    const due = Math.floor(count / frames.length) * ROUND + time;
    timer = setTimeout(
      () => {
        show(bytes, due);
        play(count + 1);
      },
      start + due - Date.now(),
    );
  };
  play(0);
  return () => clearTimeout(timer);
}
