/** Commands that the page sends to the encoder's worker. */
export type EncoderCommand =
  /** Starts a file. `rate` is the number of samples per second, 44100 by default. */
  | ['init', rate?: number]
  | ['encode', samples: Int16Array<ArrayBuffer>]
  /** Finishes the file. The worker then returns it in pieces. */
  | ['dump']
  | ['close'];

export type EncodedPieces = Uint8Array<ArrayBuffer>[];
