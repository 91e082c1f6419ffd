import { Mp3Encoder } from '@breezystack/lamejs';
import type { EncodedPieces, EncoderCommand } from './commands';

const USUAL_RATE = 44_100;
const KBIT_PER_SECOND = 128;

let encoder: Mp3Encoder | undefined;
let pieces: EncodedPieces = [];
/** Samples that arrive before the command `init`. */
let waiting: Int16Array[] = [];

function keep(bytes: Uint8Array): void {
  // Converts the bytes: the encoder returns an `Int8Array`, although its type says `Uint8Array`.
  if (bytes.length) pieces.push(new Uint8Array(bytes));
}

function run([command, value]: EncoderCommand): void {
  if (command === 'init') {
    encoder = new Mp3Encoder(1, value || USUAL_RATE, KBIT_PER_SECOND);
    pieces = [];
    for (const samples of waiting) keep(encoder.encodeBuffer(samples));
    waiting = [];
  } else if (command === 'encode') {
    if (encoder) keep(encoder.encodeBuffer(value));
    else waiting.push(value);
  } else if (command === 'dump') {
    waiting = [];
    // If the recording was cancelled before `init`, there is no encoder and no file to return.
    if (!encoder) return;
    keep(encoder.flush());
    encoder = undefined;
    postMessage(pieces);
  } else close();
}

addEventListener('message', ({ data }: MessageEvent<EncoderCommand>) => run(data));
