const WORD = '[^<>()[\\]\\\\.,;:\\s@"]+';
const LOCAL = `${WORD}(?:\\.${WORD})*|".+"`;
const DOMAIN = '\\[\\d{1,3}(?:\\.\\d{1,3}){3}\\]|(?:[a-zA-Z\\d-]+\\.)+(?:[a-zA-Z]{2,}|xn--[a-zA-Z\\d-]+)';
const ADDRESS = new RegExp(`^(?:${LOCAL})@(?:${DOMAIN})$`);

/** Receipts and the patient's own data go to any address that mail servers take: more than the service's accounts may have. */
export const isMailAddress = (text: string): boolean => ADDRESS.test(text);
