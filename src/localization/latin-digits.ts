const isDigit = (code: number) => /\p{Nd}/u.test(String.fromCodePoint(code));

/** Numbers are typed in the digits of many scripts. Each script has its ten in a row, zero first. */
export const latinDigits = (text: string): string =>
  text.replace(/\p{Nd}/gu, (digit) => {
    let value = 0;
    while (value < 9 && isDigit(digit.codePointAt(0)! - value - 1)) value++;
    return String(value);
  });
