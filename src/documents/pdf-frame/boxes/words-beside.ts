import type { PlacedText } from '../file/pdf-file';
import type { PlacedBox } from './placed-box';

/** Text on a page, in pixels from the page's top left corner. */
interface Word {
  text: string;
  size: number;
  left: number;
  right: number;
  /** position of the baseline */
  base: number;
}

/** Matches text with a letter or digit. Any other text, such as a row of dots, can't be the label of a box. */
const SAYS_SOMETHING = /[\p{L}\p{N}]/u;
const DOTS = /[\s.…_:]+$/u;

const wordOf = ({ text, width, matrix: [a = 1, b = 0, , , x = 0, y = 0] }: PlacedText, pageHeight: number): Word => ({
  text,
  size: Math.hypot(a, b),
  left: x,
  right: x + width,
  base: pageHeight - y,
});

/** Returns the phrase that contains `word`: the text before and after it on the same line, up to the next wide gap. */
function phraseAround(word: Word, words: Word[]): string {
  const line = words.filter(({ base }) => Math.abs(base - word.base) < word.size / 2).sort((a, b) => a.left - b.left);
  const isApart = (index: number) => line[index]!.left - line[index - 1]!.right > word.size;
  let start = line.indexOf(word);
  let end = start + 1;
  while (start > 0 && !isApart(start)) start--;
  while (end < line.length && !isApart(end)) end++;
  const letters = line.slice(start, end).map(({ left, text }, index) => {
    const gap = index ? left - line[start + index - 1]!.right : 0;
    return gap > word.size / 8 ? ` ${text}` : text;
  });
  return letters.join('').replace(/\s+/g, ' ').replace(DOTS, '').trim();
}

const nearest = (words: Word[], distance: (word: Word) => number): Word | undefined =>
  words.reduce<Word | undefined>((best, word) => (best && distance(best) <= distance(word) ? best : word), undefined);

/** Returns the text on the page that labels the box, such as "First name", or an empty string if there is none. */
export function wordsBeside(box: PlacedBox, texts: PlacedText[], pageHeight: number): string {
  const [right, bottom] = [box.left + box.width, box.top + box.height];
  const words = texts.filter(({ text }) => SAYS_SOMETHING.test(text)).map((text) => wordOf(text, pageHeight));
  const inLine = words.filter(({ base, size }) => base > box.top && base - size / 2 < bottom);
  const before = inLine.filter((word) => word.right <= box.left + word.size / 2);
  const behind = inLine.filter(({ left, size }) => left >= right - size / 2 && left - right < size);
  const awayFrom = ({ base, size }: Word) => (base <= box.top ? box.top - base : base - size - bottom);
  const aroundIt = words.filter(
    (word) => !inLine.includes(word) && word.left < right && word.right > box.left && awayFrom(word) < 2 * word.size,
  );
  const word =
    nearest(before, (one) => box.left - one.right) ??
    nearest(behind, ({ left }) => left - right) ??
    nearest(aroundIt, awayFrom);
  return word ? phraseAround(word, words) : '';
}
