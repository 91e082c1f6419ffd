import type { ShellServices } from '../services';

const REFUSED = ['javascript:', 'vbscript:', 'data:'];

/** Whether the address would run as a script of this page, or show foreign markup, instead of opening a page. */
export function isScriptAddress(address: string): boolean {
  return URL.canParse(address, location.href) && REFUSED.includes(new URL(address, location.href).protocol);
}

/** Opens addresses outside the application. */
export class Links {
  constructor(private readonly services: Pick<ShellServices, 'nativeShell'>) {}

  /** The new window knows its opener: payment pages answer it. Script and data addresses are refused. */
  openLink(address: string, target?: string): void {
    if (!isScriptAddress(address)) this.services.nativeShell.openWindow(address, target);
  }

  /** For addresses that hold a key: the new window doesn't know where it came from. */
  openPrivateLink(address: string): void {
    if (!isScriptAddress(address)) this.services.nativeShell.openWindow(address, '_blank', 'noopener,noreferrer');
  }

  /** Takes addresses without a scheme. */
  openLinkSafe(address: string): void {
    const trimmed = address.trim();
    this.openLink(/^https?:\/\//i.test(trimmed) ? trimmed : `https://${trimmed}`);
  }
}
