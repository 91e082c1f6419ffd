import type { Services } from '../shell/services';

type Needs = Pick<Services, 'links'>;

const isPage = (address: string) => /^https?:\/\//i.test(address);

/** Opens an address that comes from the booking partner, if it is a web page. */
export function openPage({ links }: Needs, address = ''): void {
  if (isPage(address)) links.openWrittenLink(address);
}

/** Opens a payment page. It sends its result to the window that has opened it, so it keeps access to this window. */
export function openPaymentPage({ links }: Needs, address = ''): void {
  if (isPage(address)) links.openLink(address);
}
