/** What the page tells the encoder. */
export type EncoderCommand =
  /** samples a second; 44100 without a number */
  | ['init', rate?: number]
  | ['encode', samples: Int16Array<ArrayBuffer>]
  /** ends the file, which comes back in pieces */
  | ['dump']
  | ['close'];

export type EncodedPieces = Uint8Array<ArrayBuffer>[];
