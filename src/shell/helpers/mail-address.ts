const WORD = '[^<>()[\\]\\\\.,;:\\s@"]+';
const LOCAL = `${WORD}(?:\\.${WORD})*|".+"`;
const DOMAIN = '\\[\\d{1,3}(?:\\.\\d{1,3}){3}\\]|(?:[a-zA-Z\\d-]+\\.)+(?:[a-zA-Z]{2,}|xn--[a-zA-Z\\d-]+)';
const ADDRESS = new RegExp(`^(?:${LOCAL})@(?:${DOMAIN})$`);

/** Returns whether mail servers accept an address. Used for receipts and for the patient's own data, which can be sent
 *  to more addresses than an account of the service may have. */
export const isMailAddress = (text: string): boolean => ADDRESS.test(text);
