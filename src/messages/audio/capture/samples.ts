/** At the rate of most devices, about twenty buffers a second. */
export const BUFFER_SIZE = 2048;

/** Samples from -1 to 1 as the encoder takes them. What is louder is cut off: it would turn into noise. */
export const toIntegers = (samples: ArrayLike<number>): Int16Array<ArrayBuffer> =>
  Int16Array.from(samples, (sample) => 32767 * Math.max(-1, Math.min(1, sample)));
