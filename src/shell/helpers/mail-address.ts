const WORD = '[^<>()[\\]\\\\.,;:\\s@"]+';
const LOCAL = `${WORD}(?:\\.${WORD})*|".+"`;
const DOMAIN = '\\[\\d{1,3}(?:\\.\\d{1,3}){3}\\]|(?:[a-zA-Z\\d-]+\\.)+(?:[a-zA-Z]{2,}|xn--[a-zA-Z\\d-]+)';
const ADDRESS = new RegExp(`^(?:${LOCAL})@(?:${DOMAIN})$`);

/** Returns whether a text has the form of an e-mail address. Used for receipts and for exports of the patient's data.
 *  Accepts some addresses with which nobody can have an account of the service. */
export const isMailAddress = (text: string): boolean => ADDRESS.test(text);
