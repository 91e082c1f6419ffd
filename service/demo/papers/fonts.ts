import { readFileSync } from 'node:fs';
import { createRequire } from 'node:module';

/** They have Cyrillic letters, which no PDF reader brings along, and are there on machines without any fonts. */
export const fontFile = (weight: 'Regular' | 'Bold' | 'Italic'): string =>
  createRequire(import.meta.url).resolve(`pdfjs-dist/standard_fonts/LiberationSans-${weight}.ttf`);

interface Glyph {
  id: number;
  advanceWidth: number;
  codePoints: number[];
}

/** What pdf-lib asks of a font before it writes text with it: which letter is which glyph, and how wide. */
function readFont(file: Buffer) {
  const tables = new Map<string, Buffer>();
  for (let at = 12; at < 12 + 16 * file.readUInt16BE(4); at += 16)
    tables.set(file.toString('latin1', at, at + 4), file.subarray(file.readUInt32BE(at + 8)));
  const [head, hhea, hmtx, cmap] = ['head', 'hhea', 'hmtx', 'cmap'].map((name) => tables.get(name)!) as [
    Buffer,
    Buffer,
    Buffer,
    Buffer,
  ];
  const [minX, minY, maxX, maxY] = [36, 38, 40, 42].map((at) => head.readInt16BE(at));
  const widths = hhea.readUInt16BE(34);
  const glyphs = new Map<number, Glyph>();
  for (const [codePoint, id] of lettersOf(cmap)) {
    const advanceWidth = hmtx.readUInt16BE(4 * Math.min(id, widths - 1));
    glyphs.set(codePoint, { id, advanceWidth, codePoints: [codePoint] });
  }
  const glyphForCodePoint = (codePoint: number) => glyphs.get(codePoint) ?? glyphs.get(0x20)!;
  return {
    unitsPerEm: head.readUInt16BE(18),
    ascent: hhea.readInt16BE(4),
    descent: hhea.readInt16BE(6),
    bbox: { minX, minY, maxX, maxY },
    italicAngle: 0,
    post: { isFixedPitch: false },
    head: { macStyle: { italic: false } },
    characterSet: [...glyphs.keys()],
    glyphForCodePoint,
    layout: (text: string) => ({ glyphs: Array.from(text, (letter) => glyphForCodePoint(letter.codePointAt(0)!)) }),
  };
}

/** The font names ranges of letters: four lists have their ends, their beginnings, and two ways to their glyphs. */
function* lettersOf(cmap: Buffer): Generator<[codePoint: number, id: number]> {
  const places = Array.from({ length: cmap.readUInt16BE(2) }, (_, index) => cmap.readUInt32BE(8 + 8 * index));
  const table = cmap.subarray(places.find((place) => cmap.readUInt16BE(place) === 4));
  const size = table.readUInt16BE(6);
  for (let at = 14; at < 14 + size; at += 2) {
    const end = table.readUInt16BE(at);
    const start = table.readUInt16BE(at + 2 + size);
    const shift = table.readUInt16BE(at + 2 + 2 * size);
    const place = at + 2 + 3 * size;
    const list = table.readUInt16BE(place);
    for (let codePoint = start; codePoint <= end && codePoint < 0xffff; codePoint++) {
      const found = list ? table.readUInt16BE(place + list + 2 * (codePoint - start)) : codePoint;
      if (found) yield [codePoint, (found + shift) & 0xffff];
    }
  }
}

export const fontkit = { create: (file: Uint8Array) => readFont(Buffer.from(file)) };

export const [regular, bold] = [readFileSync(fontFile('Regular')), readFileSync(fontFile('Bold'))];
