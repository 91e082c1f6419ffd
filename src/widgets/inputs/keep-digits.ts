export interface TypedText {
  text: string;
  /** where the selection ends */
  caret: number;
}

/** A telephone number as it is stored: digits only, without the zeros that are dialled before it at home. */
export function keepDigits({ text, caret }: TypedText): TypedText {
  const digits = text.replace(/\D/g, '').replace(/^0+/, '');
  // What was typed last is what had to go.
  return { text: digits, caret: digits === text ? caret : Math.max(0, caret - 1) };
}
