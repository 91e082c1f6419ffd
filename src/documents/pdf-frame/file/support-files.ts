import { MissingFileError } from '../../../shell/helpers/missing-file';

interface Wanted {
  kind: 'cMapUrl' | 'standardFontDataUrl' | 'wasmUrl';
  filename: string;
}

/** Fonts, character tables and decoders that only some documents need. Each is fetched when one asks for it. */
export class SupportFiles {
  async fetch({ filename }: Wanted): Promise<Uint8Array> {
    const { addresses } = await import('./support-addresses');
    const address = addresses[filename];
    const reply = address ? await fetch(address).catch(() => undefined) : undefined;
    if (!reply?.ok) throw new MissingFileError(`There is no ${filename}.`);
    return new Uint8Array(await reply.arrayBuffer());
  }
}
