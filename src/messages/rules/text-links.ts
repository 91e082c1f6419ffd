export interface TextPiece {
  text: string;
  /** address of a link */
  link?: string;
}

const START = /https?:\/\/|www/gi;

/** Quickly tells the many texts without one. */
export const mayHaveLink = (text: string): boolean => text.search(START) >= 0;

/** Cuts a text into plain pieces and links. A link ends at the first comma, semicolon, dot or blank behind its last dot
 *  that something follows; without such a dot it is none. */
export function textPieces(text: string): TextPiece[] {
  const pieces: TextPiece[] = [];
  let done = 0;
  START.lastIndex = 0;
  for (let start = START.exec(text); start; start = START.exec(text)) {
    const word = /^\S*/.exec(text.slice(start.index))![0];
    const lastDot = /^.*\.(?=[^\s])/.exec(word)?.[0].length;
    if (!lastDot) {
      // Nor does a link begin later in this word.
      START.lastIndex = start.index + word.length;
      continue;
    }
    const link = word.slice(0, lastDot) + /^[^,;.\s]*/.exec(word.slice(lastDot))![0];
    if (start.index > done) pieces.push({ text: text.slice(done, start.index) });
    pieces.push({ text: link, link: link.toLowerCase().startsWith('www') ? `//${link}` : link });
    done = start.index + link.length;
    START.lastIndex = done;
  }
  if (done < text.length || !pieces.length) pieces.push({ text: text.slice(done) });
  return pieces;
}
