const isDigit = (code: number) => /\p{Nd}/u.test(String.fromCodePoint(code));

/** Replaces the digits of all scripts by 0 to 9. In Unicode, each script has its ten digits in a row, beginning with
 *  zero. */
export const latinDigits = (text: string): string =>
  text.replace(/\p{Nd}/gu, (digit) => {
    let value = 0;
    while (value < 9 && isDigit(digit.codePointAt(0)! - value - 1)) value++;
    return String(value);
  });
