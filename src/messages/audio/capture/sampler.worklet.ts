import { BUFFER_SIZE } from './samples';

// The scope of audio worklets, which the language's own types leave out.
declare const AudioWorkletProcessor: new () => { readonly port: MessagePort };
declare function registerProcessor(name: string, processor: new () => object): void;

/** Hands on what the microphone hears, in larger pieces than the browser's own. Its output stays silent. */
class Sampler extends AudioWorkletProcessor {
  #buffer = new Float32Array(BUFFER_SIZE);
  #length = 0;

  /** The first channel of the first input; none while nothing is connected. */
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
