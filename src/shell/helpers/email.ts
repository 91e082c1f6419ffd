import { parseAddress } from '../../toolkit/parse-address';
import { stored } from '../storage/keys';
import { plainCode } from './copied-text';

const LOCAL = "[a-z0-9`!#$%&'*+/=?^_{|}~-]+";
const LABEL = '[a-z0-9](?:[a-z0-9-]*[a-z0-9])?';
const ADDRESS = `${LOCAL}(?:\\.${LOCAL})*@(?:${LABEL}\\.)+${LABEL}`;
const EMAIL = new RegExp(`^${ADDRESS}$`);
const WITH_EMAIL = new RegExp(ADDRESS);

/** Converts the international domain of an e-mail address to the form that mail servers use ("xn--mller-kva.de").
 *  Chromium already does this in e-mail inputs. */
function withPlainDomain(address: string): string {
  const [, name, domain = ''] = /^([^@]*@)([\p{L}\p{M}\p{N}.-]+)$/u.exec(address) ?? [];
  // Only international domains are converted. All others stay as they were typed.
  const hostname = /[^ -~]/.test(domain) && parseAddress(`http://${domain}`)?.hostname;
  return hostname ? name + hostname : address;
}

/** Corrects the address in an e-mail input after each change. Some browsers convert a domain with letters such as "ü"
 *  to its ASCII form ("xn--..."), and others leave it as it was typed. After the correction, the address is the same in
 *  all of them. */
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

/** Returns whether `text`, which must be in lower case, contains an e-mail address. */
export const containsEmail = (text: string): boolean => WITH_EMAIL.test(text);

/** Parts of addresses that sign-in providers give in place of the real one. */
const PLACEHOLDER = /@facebook|@apple-sub/;

/** Returns the account's e-mail address, or an empty text. */
export function getUserEmail(): string {
  const registered = clean(stored.registrationEmail.read());
  if (registered && !PLACEHOLDER.test(registered)) return registered;
  return stored.provider.read() === 'amazon' ? clean(stored.userEmail.read()) : '';
}

const clean = (address = '') => address.trim().toLowerCase();
