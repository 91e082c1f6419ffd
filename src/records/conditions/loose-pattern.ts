/** Unicode ranges of letters that can have accents: Latin, Greek and Cyrillic. */
const RANGES = [
  [0xc0, 0x24f],
  [0x370, 0x4ff],
  [0x1e00, 0x1fff],
] as const;

const MARKS = '[\u0300-\u036f]*';
const APOSTROPHES = "'’‘ʼ`´";
const HYPHENS = '-‐‑‒–—';

/** Cache: for each plain letter, all letters that differ from it only by an accent, such as "ü" for "u". */
let variants: Map<string, string> | undefined;

function variantsOf(letter: string): string {
  if (!variants) {
    variants = new Map();
    for (const [first, last] of RANGES)
      for (let code = first; code <= last; code++) {
        const marked = String.fromCharCode(code).toLowerCase();
        const [plain = marked] = marked.normalize('NFD');
        const known = variants.get(plain) ?? '';
        if (plain !== marked && !known.includes(marked)) variants.set(plain, known + marked);
      }
  }
  return variants.get(letter) ?? '';
}

/** Returns the source of a regular expression. With the flag "i", the source for "ubel" finds "Übelkeit". */
export const loosePattern = (text: string): string =>
  [...text.toLowerCase().normalize('NFD').replace(/\p{M}/gu, '')]
    .map((letter) => {
      if (APOSTROPHES.includes(letter)) return `[${APOSTROPHES}]`;
      if (HYPHENS.includes(letter)) return `[${HYPHENS}]`;
      const others = variantsOf(letter);
      if (others) return `[${letter}${others}]${MARKS}`;
      return letter.replace(/[.*+?^${}()|[\]\\]/, '\\$&') + (/\p{L}/u.test(letter) ? MARKS : '');
    })
    .join('');
