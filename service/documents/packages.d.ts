declare module '@cornerstonejs/codec-libjpeg-turbo-8bit/wasmjs' {
  interface Frame {
    width: number;
    height: number;
    bitsPerSample: 8;
    /** 1: shades of grey, 3: colours */
    componentCount: number;
    isSigned: false;
  }
  interface Decoder {
    getEncodedBuffer(length: number): Uint8Array;
    readHeader(): void;
    decode(): void;
    getFrameInfo(): Frame;
    getDecodedBuffer(): Uint8Array;
    delete(): void;
  }
  interface Encoder {
    getDecodedBuffer(frame: Frame): Uint8Array;
    setQuality(quality: number): void;
    encode(): void;
    getEncodedBuffer(): Uint8Array;
    delete(): void;
  }
  export default function open(): Promise<{ JPEGDecoder: new () => Decoder; JPEGEncoder: new () => Encoder }>;
}

declare module 'pngjs' {
  export const PNG: { sync: { read(bytes: Buffer): { width: number; height: number; data: Buffer } } };
}

// Its own types can't be found from here.
declare module 'fflate' {
  interface Entry {
    name: string;
    originalSize: number;
  }
  export function unzipSync(
    bytes: Uint8Array,
    options: { filter: (entry: Entry) => boolean },
  ): Record<string, Uint8Array>;
  export function zipSync(files: Record<string, Uint8Array>): Uint8Array;
}
