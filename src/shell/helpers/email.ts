import { stored } from '../storage/keys';

const LOCAL = "[a-z0-9`!#$%&'*+/=?^_{|}~-]+";
const LABEL = '[a-z0-9](?:[a-z0-9-]*[a-z0-9])?';
const ADDRESS = `${LOCAL}(?:\\.${LOCAL})*@(?:${LABEL}\\.)+${LABEL}`;
const EMAIL = new RegExp(`^${ADDRESS}$`);
const WITH_EMAIL = new RegExp(ADDRESS);

export const validateEmail = (text: unknown = ''): boolean => EMAIL.test(String(text ?? '').toLowerCase());

/** An address somewhere in the text, in lower case. */
export const containsEmail = (text: string): boolean => WITH_EMAIL.test(text);

/** Addresses that sign-in providers give in place of the real one. */
const PLACEHOLDER = /@facebook|@apple-sub/;

/** The account's e-mail address, or an empty text. */
export function getUserEmail(): string {
  const registered = clean(stored.registrationEmail.read());
  if (registered && !PLACEHOLDER.test(registered)) return registered;
  return stored.provider.read() === 'amazon' ? clean(stored.userEmail.read()) : '';
}

const clean = (address = '') => address.trim().toLowerCase();
