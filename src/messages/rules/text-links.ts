export interface TextPiece {
  text: string;
  /** Address, if this piece of text is a link. */
  link?: string;
}

const START = /https?:\/\/|www/gi;

/** Returns whether a text may contain a link. This check is quick, and most texts have no link and needn't be split. */
export const mayHaveLink = (text: string): boolean => text.search(START) >= 0;

/** Returns the text from `start` to the next space or unmatched closing bracket. Punctuation and quotation marks at the
 *  end are left out. */
function wordAt(text: string, start: number): string {
  let end = start;
  for (let open = 0; end < text.length && /\S/.test(text[end]!); end++) {
    if ('([{<'.includes(text[end]!)) open++;
    else if (')]}>'.includes(text[end]!) && --open < 0) break;
  }
  return /^.*[^….,:;!?"'“”‘’«»]/.exec(text.slice(start, end))![0];
}

/** Splits a text into links and plain text. A link needs a dot in its middle. A comma or semicolon ends the link,
 *  unless another dot follows in the same word. */
export function textPieces(text: string): TextPiece[] {
  const pieces: TextPiece[] = [];
  let done = 0;
  START.lastIndex = 0;
  for (let start = START.exec(text); start; start = START.exec(text)) {
    const word = wordAt(text, start.index);
    const lastDot = /^.*\.(?=.)/.exec(word)?.[0].length;
    if (!lastDot) {
      // This word has no dot in its middle, so it contains no link. The search continues after it.
      START.lastIndex = start.index + word.length;
      continue;
    }
    const link = word.slice(0, lastDot) + /^[^,;.]*/.exec(word.slice(lastDot))![0];
    if (start.index > done) pieces.push({ text: text.slice(done, start.index) });
    pieces.push({ text: link, link: link.toLowerCase().startsWith('www') ? `//${link}` : link });
    done = start.index + link.length;
    START.lastIndex = done;
  }
  if (done < text.length || !pieces.length) pieces.push({ text: text.slice(done) });
  return pieces;
}
