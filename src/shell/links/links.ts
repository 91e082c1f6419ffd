import { parseAddress } from '../../toolkit/parse-address';
import type { ShellServices } from '../services';

const REFUSED = ['javascript:', 'vbscript:', 'data:'];

/** Returns whether an address would run a script in this page or show foreign markup, instead of opening a page. */
export function isScriptAddress(address: string): boolean {
  return REFUSED.includes(parseAddress(address, location.href)?.protocol ?? '');
}

/** Opens addresses outside the application. */
export class Links {
  constructor(private readonly services: Pick<ShellServices, 'nativeShell'>) {}

  /** The new window can access this page, because payment pages report back to it. `features` can forbid that. */
  openLink(address: string, target?: string, features?: string): void {
    // An address that begins with "//" takes over the scheme of the page. The phone's pages aren't loaded from the web,
    // so "https:" is added here.
    const whole = address.replace(/^\/\//, 'https://');
    // An empty address means that the clinic's edition has no such page.
    if (whole && !isScriptAddress(whole)) this.services.nativeShell.openWindow(whole, target, features);
  }

  /** Opens an address in a new window that can neither access this page nor learn this page's address. */
  openPrivateLink(address: string): void {
    if (!isScriptAddress(address)) this.services.nativeShell.openWindow(address, '_blank', 'noopener,noreferrer');
  }

  /** Opens an address that may lack its scheme. */
  openLinkSafe(address: string): void {
    this.openLink(withScheme(address));
  }

  /** Opens an address that somebody has written. */
  openWrittenLink(address: string): void {
    // Without "noopener", a foreign site could replace this page with a false sign-in page.
    this.openLink(withScheme(address), '_blank', 'noopener');
  }
}

const withScheme = (address: string): string => {
  const trimmed = address.trim();
  return /^(https?:)?\/\//i.test(trimmed) ? trimmed : `https://${trimmed}`;
};
