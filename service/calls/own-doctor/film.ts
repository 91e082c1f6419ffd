import { readFileSync } from 'node:fs';

const FILE_HEAD = 32;
const FRAME_HEAD = 12;

interface Frame {
  /** milliseconds from the beginning */
  time: number;
  bytes: Buffer;
}

/** A recording in IVF: one ready frame after the other, each with its time. */
function readFrames(file: URL): Frame[] {
  const bytes = readFileSync(file);
  const frames: Frame[] = [];
  for (let at = FILE_HEAD; at < bytes.length; ) {
    const end = at + FRAME_HEAD + bytes.readUInt32LE(at);
    frames.push({ time: Number(bytes.readBigUInt64LE(at + 4)), bytes: bytes.subarray(at + FRAME_HEAD, end) });
    at = end;
  }
  return frames;
}

/** Plays a recording again and again, with a pause between. Answers the function that ends it. */
export function playFilm(file: URL, pause: number, show: (bytes: Buffer, time: number) => void): () => void {
  const frames = readFrames(file);
  const length = frames.at(-1)!.time + pause;
  const start = Date.now();
  let timer: ReturnType<typeof setTimeout>;
  const play = (count: number) => {
    const { bytes, time } = frames[count % frames.length]!;
    const due = Math.floor(count / frames.length) * length + time;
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
