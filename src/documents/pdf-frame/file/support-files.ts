import { MissingFileError } from '../../../shell/helpers/missing-file';

interface Wanted {
  kind: 'cMapUrl' | 'standardFontDataUrl' | 'wasmUrl';
  filename: string;
}

/** Provides the PDF reader with fonts, character tables and decoders. Only some documents need them, so each file is
 *  downloaded on demand. */
export class SupportFiles {
  async fetch({ filename }: Wanted): Promise<Uint8Array> {
    const { addresses } = await import('./support-addresses');
    const address = addresses[filename];
    const reply = address ? await fetch(address).catch(() => undefined) : undefined;
    if (!reply?.ok) throw new MissingFileError(`There is no ${filename}.`);
    return new Uint8Array(await reply.arrayBuffer());
  }
}
