import { parseAddress } from '../../toolkit/parse-address';
import { stored } from '../storage/keys';
import { plainCode } from './copied-text';

const LOCAL = "[a-z0-9`!#$%&'*+/=?^_{|}~-]+";
const LABEL = '[a-z0-9](?:[a-z0-9-]*[a-z0-9])?';
const ADDRESS = `${LOCAL}(?:\\.${LOCAL})*@(?:${LABEL}\\.)+${LABEL}`;
const EMAIL = new RegExp(`^${ADDRESS}$`);
const WITH_EMAIL = new RegExp(ADDRESS);

/** International domains in the form that mail servers know ("xn--mller-kva.de"), as Chromium hands them over. */
function withPlainDomain(address: string): string {
  const [, name, domain = ''] = /^([^@]*@)([\p{L}\p{M}\p{N}.-]+)$/u.exec(address) ?? [];
  // Others stay as they were written.
  const hostname = /[^ -~]/.test(domain) && parseAddress(`http://${domain}`)?.hostname;
  return hostname ? name + hostname : address;
}

/** All browsers hand over the same. */
export const watchAddresses = (): void =>
  addEventListener(
    'change',
    ({ target }) => {
      if (!(target instanceof HTMLInputElement) || target.type !== 'email') return;
      const address = withPlainDomain(plainCode(target.value));
      if (address === target.value) return;
      target.value = address;
      target.dispatchEvent(new Event('input', { bubbles: true }));
    },
    true,
  );

export const validateEmail = (text: unknown = ''): boolean =>
  EMAIL.test(withPlainDomain(String(text ?? '')).toLowerCase());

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
