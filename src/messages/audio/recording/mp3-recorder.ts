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
  /** It is still `running` when what was heard so far can be had with `stop`. */
  error: { errorMessage: string };
}

/** Makes MP3 files of what the microphone hears. */
export class Mp3Recorder extends RawService<RecorderEvents> {
  running = false;
  /** stops that wait for their file, in the order in which the encoder answers */
  readonly pendingResolves: PendingStop[] = [];
  #worker?: Promise<Worker>;

  constructor(
    services: Pick<Services, 'nativeShell'>,
    private readonly capture = new MicrophoneCapture(microphoneOf(services)),
  ) {
    super();
  }

  /** Rejects when there is no microphone to hear. */
  async start(): Promise<void> {
    this.capture.bind('audioCapture', ({ data }) => this.#tell(['encode', data], [data.buffer]));
    this.capture.bind('error', (errorMessage) => this.#onInputLost(errorMessage));
    try {
      // Not when the conversation opens: most people only write.
      this.#worker ??= this.#openWorker();
      const worker = this.#worker;
      const [rate] = await Promise.all([this.capture.start(), worker]);
      if (this.#worker !== worker) throw new Error("The encoder's script could not be loaded");
      // Stopped while the encoder was still on its way.
      if (!this.capture.running) throw new DOMException('Nobody records any more', 'AbortError');
      this.#tell(['init', rate]);
      this.running = true;
    } catch (error) {
      void this.stop();
      throw error;
    }
  }

  /** Turns the microphone off at once. Never answers when nothing was being recorded. */
  stop(): Promise<Blob> {
    const wasRunning = this.running;
    this.running = false;
    this.capture.stop();
    // Also makes the encoder forget what it heard before it was opened.
    this.#tell(['dump']);
    return new Promise((resolve, reject) => {
      if (wasRunning) this.pendingResolves.push({ resolve, reject });
    });
  }

  /** What was recorded before still arrives. */
  dispose(): void {
    if (this.running) void this.stop().catch(() => {});
    else this.capture.stop();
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

  /** Its script couldn't be loaded, or it broke: what it held is gone. The next recording starts another one. */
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
    // Who started it hears of a failure.
    this.#worker?.then((worker) => worker.postMessage(command, transfer)).catch(() => {});
  }
}

const microphoneOf = ({ nativeShell }: Pick<Services, 'nativeShell'>) =>
  nativeShell.isPresent ? openShellMicrophone(nativeShell.microphone) : openBrowserMicrophone;
