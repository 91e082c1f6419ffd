import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import type { EncodedPieces, EncoderCommand } from './commands';

const answers: EncodedPieces[] = [];
let run: (event: { data: EncoderCommand }) => void;
const tell = (...data: EncoderCommand) => run({ data });

beforeAll(async () => {
  vi.stubGlobal('addEventListener', (_type: string, handler: typeof run) => {
    run = handler;
  });
  vi.stubGlobal('postMessage', (pieces: EncodedPieces) => answers.push(pieces));
  await import('./mp3-encoder.worker');
});
beforeEach(() => {
  answers.length = 0;
});

const BUFFER = 2048;

function hum(buffers: number): void {
  for (let count = 0; count < buffers; count++)
    tell(
      'encode',
      Int16Array.from({ length: BUFFER }, (_, index) => 8000 * Math.sin((count * BUFFER + index) / 20)),
    );
}

const RATES = [44_100, 48_000, 32_000];
const KBITS = [0, 32, 40, 48, 56, 64, 80, 96, 112, 128, 160, 192, 224, 256, 320];

/** Reads an MP3 file frame by frame, as a player does. */
function readMp3(pieces: EncodedPieces) {
  const bytes = Buffer.concat(pieces);
  let seconds = 0;
  const kinds = new Set<string>();
  for (let at = 0; at < bytes.length; ) {
    // Header of an MPEG-1 Layer III frame without a checksum.
    expect(bytes.readUInt16BE(at)).toBe(0xfffb);
    const [kbits, rate] = [KBITS[bytes[at + 2]! >> 4]!, RATES[(bytes[at + 2]! >> 2) & 3]!];
    const isMono = bytes[at + 3]! >> 6 === 3;
    kinds.add(`${rate} Hz, ${kbits} kbit/s, ${isMono ? 'mono' : 'stereo'}`);
    seconds += 1152 / rate;
    at += Math.floor((144_000 * kbits) / rate) + ((bytes[at + 2]! >> 1) & 1);
  }
  return { seconds, kinds: [...kinds] };
}

test.each([
  [48_000, 48_000, '48000 Hz, 128 kbit/s, mono'],
  [undefined, 44_100, '44100 Hz, 128 kbit/s, mono'],
  // This sample rate is too high for MP3 files, so the encoder reduces it.
  [96_000, 96_000, '48000 Hz, 128 kbit/s, mono'],
])('a file is as long as what was said, at a rate of %s', (named, rate, kind) => {
  // The first samples arrive before the encoder is initialized.
  hum(15);
  tell('init', named);
  hum(30);
  tell('dump');
  const { kinds, seconds } = readMp3(answers[0]!);
  expect(kinds).toEqual([kind]);
  // The encoder adds up to three frames of silence.
  expect(seconds - (45 * BUFFER) / rate).toBeGreaterThan(0);
  expect(seconds - (45 * BUFFER) / rate).toBeLessThan(0.1);
});

test('a recording that was dropped leaves nothing in the next one', () => {
  tell('init');
  hum(10);
  tell('dump');
  hum(10);
  tell('dump');
  expect(answers).toHaveLength(1);
  tell('init');
  tell('dump');
  expect(readMp3(answers[1]!).seconds).toBeLessThan(0.1);
});
