import {
  beginText,
  endText,
  type PDFContext,
  PDFHexString,
  type PDFOperator,
  type PDFPage,
  type PDFRef,
  setFontAndSize,
  setTextMatrix,
  showText,
} from '@cantoo/pdf-lib';
import type { PlacedText } from '../file/pdf-file';

/** Limit for the number of different letters in the font: the code of a letter is one byte, and 0 stays unused. */
const MOST_LETTERS = 255;
/** All letters of this invisible font have the same width: half of their height. When a text is placed on the page, its
 *  text matrix stretches it as a whole, so that it is as wide as the visible text that it belongs to. */
const WIDTH = 0.5;

const hex = (value: number, digits: number) => value.toString(16).padStart(digits, '0').toUpperCase();

const unicodeOf = (letter: string) =>
  Array.from({ length: letter.length }, (_, at) => hex(letter.charCodeAt(at), 4)).join('');

/** Returns the font's Unicode table. PDF readers need it to copy, search and read the text aloud. */
function meaningOf(letters: string[]): string {
  const blocks: string[] = [];
  for (let start = 0; start < letters.length; start += 100) {
    const block = letters
      .slice(start, start + 100)
      .map((letter, at) => `<${hex(start + at + 1, 2)}> <${unicodeOf(letter)}>`);
    blocks.push(`${block.length} beginbfchar\n${block.join('\n')}\nendbfchar`);
  }
  return `/CIDInit /ProcSet findresource begin 12 dict begin begincmap
/CMapName /Letters def /CMapType 2 def
1 begincodespacerange <00> <FF> endcodespacerange
${blocks.join('\n')}
endcmap CMapName currentdict /CMap defineresource pop end end`;
}

/** Makes a font whose letters have a meaning and a width but no shape. So its text is invisible. */
function emptyFont(context: PDFContext, letters: string[]): PDFRef {
  const shape = context.register(context.stream(`${WIDTH * 1000} 0 d0`));
  return context.register(
    context.obj({
      Type: 'Font',
      Subtype: 'Type3',
      FontBBox: [0, 0, 1000, 1000],
      FontMatrix: [0.001, 0, 0, 0.001, 0, 0],
      CharProcs: { letter: shape },
      Encoding: { Type: 'Encoding', Differences: [1, ...letters.map(() => 'letter')] },
      FirstChar: 1,
      LastChar: letters.length,
      Widths: letters.map(() => WIDTH * 1000),
      Resources: {},
      ToUnicode: context.register(context.stream(meaningOf(letters))),
    }),
  );
}

/** Returns PDF operators that write invisible text, so that a page can be searched and read aloud. */
export function unseenText(page: PDFPage, texts: PlacedText[]): PDFOperator[] {
  const letters = [...new Set(texts.flatMap(({ text }) => [...text]))].slice(0, MOST_LETTERS);
  const codes = new Map(letters.map((letter, index) => [letter, hex(index + 1, 2)]));
  const font = page.node.newFontDictionary('Words', emptyFont(page.doc.context, letters) as never);
  const operators = texts.flatMap(({ text, width, matrix: [a = 1, b = 0, c = 0, d = 1, x = 0, y = 0] }) => {
    const code = [...text].map((letter) => codes.get(letter) ?? '');
    const stretch = width / (code.length * WIDTH * Math.hypot(a, b));
    return [setTextMatrix(a * stretch, b * stretch, c, d, x, y), showText(PDFHexString.of(code.join('')))];
  });
  return [beginText(), setFontAndSize(font, 1), ...operators, endText()];
}
