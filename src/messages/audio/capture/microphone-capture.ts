import { RawService } from '../../../toolkit';
import { toIntegers } from './samples';

interface Microphone {
  /** samples a second, where it is known */
  sampleRate?: number;
  close(): void;
}

/** Rejects when the microphone is refused or can't be opened. */
export type OpenMicrophone = (hear: (samples: ArrayLike<number>) => void, onLost: () => void) => Promise<Microphone>;

interface CaptureEvents {
  audioCapture: { data: Int16Array<ArrayBuffer> };
  error: string;
}

/** Hears the microphone from `start` to `stop`, and not a moment longer. */
export class MicrophoneCapture extends RawService<CaptureEvents> {
  running = false;
  #microphone?: Microphone;
  #attempt = 0;

  constructor(private readonly open: OpenMicrophone) {
    super();
  }

  /** Answers the sample rate, where it is known. */
  async start(): Promise<number | undefined> {
    this.#attempt++;
    const attempt = this.#attempt;
    const isWanted = () => attempt === this.#attempt;
    const microphone = await this.open(
      (samples) => isWanted() && this.trigger('audioCapture', { data: toIntegers(samples) }),
      () => isWanted() && this.trigger('error', 'AudioInputError'),
    );
    // The user may leave before they answer the browser's question.
    if (!isWanted()) {
      microphone.close();
      throw new DOMException('Nobody records any more', 'AbortError');
    }
    this.#microphone = microphone;
    this.running = true;
    return microphone.sampleRate;
  }

  /** Nobody listens any more either. */
  stop(): void {
    this.#attempt++;
    this.running = false;
    this.#microphone?.close();
    this.#microphone = undefined;
    this.unbind('audioCapture');
    this.unbind('error');
  }
}
