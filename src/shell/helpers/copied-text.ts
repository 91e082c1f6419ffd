/** Codes and addresses bring invisible marks and long dashes along when they are copied. */
export const plainCode = (text: string): string =>
  text
    .replace(/\p{Cf}/gu, '')
    .replace(/\p{Pd}/gu, '-')
    .trim();

const APOSTROPHES = /[’‘ʼ`´′]/g;

/** A name as it can be compared: people write their own with other capitals and blanks, and phones put in other signs. */
export const comparableName = (name: string): string =>
  plainCode(name.normalize('NFKC')).replace(APOSTROPHES, "'").replace(/\s+/g, ' ').toLocaleLowerCase();
