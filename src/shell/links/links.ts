import { parseAddress } from '../../toolkit/parse-address';
import type { ShellServices } from '../services';

const REFUSED = ['javascript:', 'vbscript:', 'data:'];

/** Whether the address would run as a script of this page, or show foreign markup, instead of opening a page. */
export function isScriptAddress(address: string): boolean {
  return REFUSED.includes(parseAddress(address, location.href)?.protocol ?? '');
}

/** Opens addresses outside the application. */
export class Links {
  constructor(private readonly services: Pick<ShellServices, 'nativeShell'>) {}

  /** The new window knows its opener, unless `features` say otherwise: payment pages answer it. Script and data addresses
   *  are refused. Nothing opens for a page that an edition doesn't have. */
  openLink(address: string, target?: string, features?: string): void {
    // The phone's pages have no scheme of the web that such an address could take over.
    const whole = address.replace(/^\/\//, 'https://');
    if (whole && !isScriptAddress(whole)) this.services.nativeShell.openWindow(whole, target, features);
  }

  /** For addresses that hold a key: the new window doesn't know where it came from. */
  openPrivateLink(address: string): void {
    if (!isScriptAddress(address)) this.services.nativeShell.openWindow(address, '_blank', 'noopener,noreferrer');
  }

  /** Takes addresses without a scheme. */
  openLinkSafe(address: string): void {
    this.openLink(withScheme(address));
  }

  /** For addresses that people write, also without a scheme. The page behind one could put a false sign-in in the place of
   *  its opener. */
  openWrittenLink(address: string): void {
    this.openLink(withScheme(address), '_blank', 'noopener');
  }
}

const withScheme = (address: string): string => {
  const trimmed = address.trim();
  return /^(https?:)?\/\//i.test(trimmed) ? trimmed : `https://${trimmed}`;
};
