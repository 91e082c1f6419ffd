interface Glyph {
  id: number;
  advanceWidth: number;
  codePoints: number[];
}

type Tables = Map<string, DataView>;

/** Returns the tables of a TrueType file by their names. */
function tablesOf({ buffer, byteOffset, byteLength }: Uint8Array): Tables {
  const file = new DataView(buffer, byteOffset, byteLength);
  const tables: Tables = new Map();
  for (let at = 12; at < 12 + 16 * file.getUint16(4); at += 16) {
    const name = String.fromCharCode(...[0, 1, 2, 3].map((letter) => file.getUint8(at + letter)));
    tables.set(name, new DataView(buffer, byteOffset + file.getUint32(at + 8), file.getUint32(at + 12)));
  }
  return tables;
}

/** Returns the data that @cantoo/pdf-lib needs to write text in a font, such as the glyph for each letter and its
 *  width. */
function readFont(file: Uint8Array) {
  const tables = tablesOf(file);
  const [head, hhea, hmtx, cmap] = ['head', 'hhea', 'hmtx', 'cmap'].map((name) => tables.get(name)!) as [
    DataView,
    DataView,
    DataView,
    DataView,
  ];
  const [minX, minY, maxX, maxY] = [36, 38, 40, 42].map((at) => head.getInt16(at));
  const widths = hhea.getUint16(34);
  const glyphs = new Map<number, Glyph>();
  for (const [codePoint, id] of lettersOf(cmap)) {
    const advanceWidth = hmtx.getUint16(4 * Math.min(id, widths - 1));
    glyphs.set(codePoint, { id, advanceWidth, codePoints: [codePoint] });
  }
  const glyphForCodePoint = (codePoint: number) => glyphs.get(codePoint) ?? glyphs.get(0x20)!;
  return {
    unitsPerEm: head.getUint16(18),
    ascent: hhea.getInt16(4),
    descent: hhea.getInt16(6),
    bbox: { minX, minY, maxX, maxY },
    italicAngle: 0,
    post: { isFixedPitch: false },
    head: { macStyle: { italic: false } },
    characterSet: [...glyphs.keys()],
    glyphForCodePoint,
    layout: (text: string) => ({ glyphs: Array.from(text, (letter) => glyphForCodePoint(letter.codePointAt(0)!)) }),
  };
}

/** Yields each letter with the id of its glyph. The font stores ranges of letters in four parallel lists. */
function* lettersOf(cmap: DataView): Generator<[codePoint: number, id: number]> {
  const places = Array.from({ length: cmap.getUint16(2) }, (_, index) => cmap.getUint32(8 + 8 * index));
  const table = places.find((place) => cmap.getUint16(place) === 4)!;
  const size = cmap.getUint16(table + 6);
  for (let at = table + 14; at < table + 14 + size; at += 2) {
    const end = cmap.getUint16(at);
    const start = cmap.getUint16(at + 2 + size);
    const shift = cmap.getUint16(at + 2 + 2 * size);
    const place = at + 2 + 3 * size;
    const list = cmap.getUint16(place);
    for (let codePoint = start; codePoint <= end && codePoint < 0xffff; codePoint++) {
      const found = list ? cmap.getUint16(place + list + 2 * (codePoint - start)) : codePoint;
      if (found) yield [codePoint, (found + shift) & 0xffff];
    }
  }
}

/** Adapter that reads TrueType fonts for @cantoo/pdf-lib. */
export const fontkit = { create: readFont };
