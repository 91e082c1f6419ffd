import { RawService } from '../../../toolkit';
import { toIntegers } from './samples';

interface Microphone {
  /** Samples per second, if known. */
  sampleRate?: number;
  close(): void;
}

/** Opens a microphone. Rejects if the user doesn't allow it, or if it can't be opened. */
export type OpenMicrophone = (hear: (samples: ArrayLike<number>) => void, onLost: () => void) => Promise<Microphone>;

interface CaptureEvents {
  audioCapture: { data: Int16Array<ArrayBuffer> };
  error: string;
}

/** Delivers the sound of the microphone between `start` and `stop`. */
export class MicrophoneCapture extends RawService<CaptureEvents> {
  running = false;
  #microphone?: Microphone;
  #attempt = 0;

  constructor(private readonly open: OpenMicrophone) {
    super();
  }

  /** Turns on the microphone. Resolves with its sample rate, or with undefined if the rate isn't known. */
  async start(): Promise<number | undefined> {
    this.#attempt++;
    const attempt = this.#attempt;
    const isWanted = () => attempt === this.#attempt;
    const microphone = await this.open(
      (samples) => isWanted() && this.trigger('audioCapture', { data: toIntegers(samples) }),
      () => isWanted() && this.trigger('error', 'AudioInputError'),
    );
    // `stop` may have been called while the browser was still asking the user for permission.
    if (!isWanted()) {
      microphone.close();
      throw new DOMException('Nobody records any more', 'AbortError');
    }
    this.#microphone = microphone;
    this.running = true;
    return microphone.sampleRate;
  }

  /** Closes the microphone, and removes all listeners. */
  stop(): void {
    this.#attempt++;
    this.running = false;
    this.#microphone?.close();
    this.#microphone = undefined;
    this.unbind('audioCapture');
    this.unbind('error');
  }
}
