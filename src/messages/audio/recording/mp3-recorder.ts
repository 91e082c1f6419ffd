import type { Services } from '../../../shell/services';
import { RawService } from '../../../toolkit';
import { openBrowserMicrophone } from '../capture/browser-microphone';
import { MicrophoneCapture } from '../capture/microphone-capture';
import { openShellMicrophone } from '../capture/shell-microphone';
import type { EncodedPieces, EncoderCommand } from '../encoder/commands';
import { startEncoder } from '../encoder/start-encoder';

interface PendingStop {
  resolve(recording: Blob): void;
  reject(error: Error): void;
}

interface RecorderEvents {
  /** Raised when a recording is interrupted by an error. If `running` is still true, `stop` returns everything that was
   *  recorded before the error. */
  error: { errorMessage: string };
}

/** Records MP3 files from the microphone. */
export class Mp3Recorder extends RawService<RecorderEvents> {
  running = false;
  /** Calls of `stop` that wait for their file, in the order in which the encoder finishes the files. */
  readonly pendingResolves: PendingStop[] = [];
  #worker?: Promise<Worker>;

  constructor(
    services: Pick<Services, 'nativeShell'>,
    private readonly capture = new MicrophoneCapture(microphoneOf(services)),
  ) {
    super();
  }

  /** Starts a recording. Rejects if the microphone or the encoder can't be used, or if `stop` is called meanwhile. */
  async start(): Promise<void> {
    this.capture.bind('audioCapture', ({ data }) => this.#tell(['encode', data], [data.buffer]));
    this.capture.bind('error', (errorMessage) => this.#onInputLost(errorMessage));
    try {
      // The encoder is loaded only now, because most people only write messages and never record any.
      this.#worker ??= this.#openWorker();
      const worker = this.#worker;
      const [rate] = await Promise.all([this.capture.start(), worker]);
      if (this.#worker !== worker) throw new Error("The encoder's script could not be loaded");
      // `stop` was called while the encoder was still loading.
      if (!this.capture.running) throw new DOMException('Nobody records any more', 'AbortError');
      this.#tell(['init', rate]);
      this.running = true;
    } catch (error) {
      void this.stop();
      throw error;
    }
  }

  /** Turns off the microphone immediately, and resolves with the recording. The promise never settles if nothing was
   *  being recorded. */
  stop(): Promise<Blob> {
    const wasRunning = this.running;
    this.running = false;
    this.capture.stop();
    // Tells the encoder to finish the recording and to empty its buffer. This is done even if the recording was stopped
    // before `start` had finished: the encoder may already have received some sound, and the next recording would begin
    // with it.
    this.#tell(['dump']);
    return new Promise((resolve, reject) => {
      if (wasRunning) this.pendingResolves.push({ resolve, reject });
    });
  }

  dispose(): void {
    if (this.running) void this.stop().catch(() => {});
    else this.capture.stop();
    // Before the encoder closes, it finishes the recordings for which `stop` is waiting.
    this.#tell(['close']);
    this.#worker = undefined;
  }

  #onInputLost(errorMessage: string): void {
    this.trigger('error', { errorMessage });
    if (this.running) void this.stop().catch(() => {});
  }

  async #openWorker(): Promise<Worker> {
    try {
      const worker = startEncoder();
      worker.onmessage = ({ data }: MessageEvent<EncodedPieces>) =>
        this.pendingResolves.shift()?.resolve(new Blob(data, { type: 'application/octet-stream' }));
      worker.onerror = ({ message }) => this.#onWorkerLost(worker, message);
      return worker;
    } catch (error) {
      this.#worker = undefined;
      throw error;
    }
  }

  /** Handles an encoder whose script can't be loaded or has failed. Its recordings are lost. The next recording starts
   *  a new worker. */
  #onWorkerLost(worker: Worker, message: string): void {
    worker.terminate();
    this.#worker = undefined;
    for (const { reject } of this.pendingResolves.splice(0)) reject(new Error(message));
    if (!this.running) return;
    this.running = false;
    this.capture.stop();
    this.trigger('error', { errorMessage: message });
  }

  #tell(command: EncoderCommand, transfer: Transferable[] = []): void {
    // Errors can be ignored here, because `start` already reports a worker that can't be loaded.
    this.#worker?.then((worker) => worker.postMessage(command, transfer)).catch(() => {});
  }
}

const microphoneOf = ({ nativeShell }: Pick<Services, 'nativeShell'>) =>
  nativeShell.isPresent ? openShellMicrophone(nativeShell.microphone) : openBrowserMicrophone;
