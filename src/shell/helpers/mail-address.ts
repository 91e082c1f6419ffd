const WORD = '[^<>()[\\]\\\\.,;:\\s@"]+';
const LOCAL = `${WORD}(?:\\.${WORD})*|".+"`;
const DOMAIN = '\\[\\d{1,3}(?:\\.\\d{1,3}){3}\\]|(?:[a-zA-Z\\d-]+\\.)+(?:[a-zA-Z]{2,}|xn--[a-zA-Z\\d-]+)';
const ADDRESS = new RegExp(`^(?:${LOCAL})@(?:${DOMAIN})$`);

/** Returns whether mail servers accept an e-mail address. Used for receipts and for the patient's own data. Accepts
 *  some addresses with which nobody can have an account of the service. */
export const isMailAddress = (text: string): boolean => ADDRESS.test(text);
