const WORD = '[^<>()[\\]\\\\.,;:\\s@"]+';
const LOCAL = `${WORD}(?:\\.${WORD})*|".+"`;
const DOMAIN = '\\[\\d{1,3}(?:\\.\\d{1,3}){3}\\]|(?:[a-zA-Z\\d-]+\\.)+(?:[a-zA-Z]{2,}|xn--[a-zA-Z\\d-]+)';
const ADDRESS = new RegExp(`^(?:${LOCAL})@(?:${DOMAIN})$`);

/** Returns whether a text has the form of an e-mail address. Also accepts addresses that an account can't have, such as
 *  "name@[127.0.0.1]". To check the address of an account, use `validateEmail`. */
export const isMailAddress = (text: string): boolean => ADDRESS.test(text);
