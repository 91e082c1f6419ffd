/** Samples per buffer. With the usual sample rates, this makes about twenty buffers per second. */
export const BUFFER_SIZE = 2048;

/** Converts samples from the range -1 to 1 into 16-bit integers for the encoder. Louder samples are limited, because
 *  they would overflow and sound like noise. */
export const toIntegers = (samples: ArrayLike<number>): Int16Array<ArrayBuffer> =>
  Int16Array.from(samples, (sample) => 32767 * Math.max(-1, Math.min(1, sample)));
