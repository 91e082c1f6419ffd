import { BUFFER_SIZE } from './samples';

// Global names of audio worklets. They are missing in TypeScript's own types.
declare const AudioWorkletProcessor: new () => { readonly port: MessagePort };
declare function registerProcessor(name: string, processor: new () => object): void;

/** Sends the microphone's samples to the page, in larger pieces than the browser delivers them. Its own output is
 *  silent. */
class Sampler extends AudioWorkletProcessor {
  #buffer = new Float32Array(BUFFER_SIZE);
  #length = 0;

  /** Receives the next samples from the browser. There are none while no microphone is connected. */
  process([input]: Float32Array[][]): boolean {
    for (const sample of input?.[0] ?? []) {
      this.#buffer[this.#length++] = sample;
      if (this.#length === BUFFER_SIZE) this.#send();
    }
    return true;
  }

  #send(): void {
    this.port.postMessage(this.#buffer, [this.#buffer.buffer]);
    this.#buffer = new Float32Array(BUFFER_SIZE);
    this.#length = 0;
  }
}

registerProcessor('sampler', Sampler);
