const WORD = '[^<>()[\\]\\\\.,;:\\s@"]+';
const LOCAL = `${WORD}(?:\\.${WORD})*|".+"`;
const DOMAIN = '\\[\\d{1,3}(?:\\.\\d{1,3}){3}\\]|(?:[a-zA-Z\\d-]+\\.)+(?:[a-zA-Z]{2,}|xn--[a-zA-Z\\d-]+)';
const ADDRESS = new RegExp(`^(?:${LOCAL})@(?:${DOMAIN})$`);

/** Receipts go to any address that mail servers take, so more than the service's own accounts may have. */
export const isReceiptEmail = (text: string): boolean => ADDRESS.test(text);
