import { fontkit, tablesOf } from '../../model/read-font';

/** Parts of accented letters say with these signs how long they are, and whether another one follows. */
const [HAS_WORDS, HAS_SCALE, HAS_MORE, HAS_TWO_SCALES, HAS_MATRIX] = [0x1, 0x8, 0x20, 0x40, 0x80];

/** The glyphs from which another one is put together. */
function partsOf(glyph: DataView): number[] {
  const parts: number[] = [];
  if (glyph.byteLength === 0 || glyph.getInt16(0) >= 0) return parts;
  for (let at = 10, signs = HAS_MORE; signs & HAS_MORE; ) {
    signs = glyph.getUint16(at);
    parts.push(glyph.getUint16(at + 2));
    at += signs & HAS_WORDS ? 8 : 6;
    at += signs & HAS_SCALE ? 2 : signs & HAS_TWO_SCALES ? 4 : signs & HAS_MATRIX ? 8 : 0;
  }
  return parts;
}

/** A copy of a font in which only these letters have a shape: packed it is a tenth as large. */
export function smallFont(file: Uint8Array, letters: string): Uint8Array<ArrayBuffer> {
  const copy = new Uint8Array(file);
  const { glyphForCodePoint } = fontkit.create(copy);
  const tables = tablesOf(copy);
  const [places, shapes] = [tables.get('loca')!, tables.get('glyf')!];
  const isLong = tables.get('head')!.getInt16(50) === 1;
  const placeOf = (id: number) => (isLong ? places.getUint32(4 * id) : 2 * places.getUint16(2 * id));
  const setPlace = (id: number, place: number) =>
    isLong ? places.setUint32(4 * id, place) : places.setUint16(2 * id, place / 2);

  const wanted = new Set([0, ...Array.from(letters, (letter) => glyphForCodePoint(letter.codePointAt(0)!).id)]);
  // Whatever is added here is looked at, too.
  for (const id of wanted) {
    const start = placeOf(id);
    const shape = new DataView(shapes.buffer, shapes.byteOffset + start, placeOf(id + 1) - start);
    for (const part of partsOf(shape)) wanted.add(part);
  }

  const all = new Uint8Array(shapes.buffer, shapes.byteOffset, shapes.byteLength);
  const count = tables.get('maxp')!.getUint16(4);
  let start = placeOf(0);
  let end = 0;
  for (let id = 0; id < count; id++) {
    const next = placeOf(id + 1);
    setPlace(id, end);
    if (wanted.has(id)) {
      all.copyWithin(end, start, next);
      end += next - start;
    }
    start = next;
  }
  setPlace(count, end);
  all.fill(0, end);
  return copy;
}
