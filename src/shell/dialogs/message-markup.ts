interface TextRun {
  text: string;
  isBold: boolean;
}

const TAG = /(<\/?(?:b|strong)>)/;

/** Splits a message into normal and bold text. Other tags aren't read as markup, but shown as text. */
export function textRuns(message: string): TextRun[] {
  const runs: TextRun[] = [];
  let depth = 0;
  for (const part of message.split(TAG)) {
    if (!TAG.test(part)) runs.push({ text: part, isBold: depth > 0 });
    else depth = Math.max(0, depth + (part.startsWith('</') ? -1 : 1));
  }
  return runs.filter(({ text }) => text);
}

/** Returns the message without the tags for bold text, for dialogs that can only show plain text. */
export const plainText = (message: string): string =>
  textRuns(message)
    .map(({ text }) => text)
    .join('');
