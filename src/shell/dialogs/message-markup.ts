interface TextRun {
  text: string;
  isBold: boolean;
}

const TAG = /(<\/?(?:b|strong)>)/;

/** Bold is the only markup of a message; every other tag is text like any other. */
export function textRuns(message: string): TextRun[] {
  const runs: TextRun[] = [];
  let depth = 0;
  for (const part of message.split(TAG)) {
    if (!TAG.test(part)) runs.push({ text: part, isBold: depth > 0 });
    else depth = Math.max(0, depth + (part.startsWith('</') ? -1 : 1));
  }
  return runs.filter(({ text }) => text);
}

/** The message for a place that can't show bold. */
export const plainText = (message: string): string =>
  textRuns(message)
    .map(({ text }) => text)
    .join('');
