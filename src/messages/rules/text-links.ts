export interface TextPiece {
  text: string;
  /** address of a link */
  link?: string;
}

const START = /https?:\/\/|www/gi;

/** Quickly tells the many texts without one. */
export const mayHaveLink = (text: string): boolean => text.search(START) >= 0;

/** What stands there up to the next blank, without the end of a sentence, a quotation or a bracket around it. */
function wordAt(text: string, start: number): string {
  let end = start;
  for (let open = 0; end < text.length && /\S/.test(text[end]!); end++) {
    if ('([{<'.includes(text[end]!)) open++;
    else if (')]}>'.includes(text[end]!) && --open < 0) break;
  }
  return /^.*[^….,:;!?"'“”‘’«»]/.exec(text.slice(start, end))![0];
}

/** Cuts a text into plain pieces and links. A link ends at the first comma, semicolon, dot or blank behind its last dot
 *  that something follows; without such a dot it is none. */
export function textPieces(text: string): TextPiece[] {
  const pieces: TextPiece[] = [];
  let done = 0;
  START.lastIndex = 0;
  for (let start = START.exec(text); start; start = START.exec(text)) {
    const word = wordAt(text, start.index);
    const lastDot = /^.*\.(?=.)/.exec(word)?.[0].length;
    if (!lastDot) {
      // Nor does a link begin later in this word.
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
