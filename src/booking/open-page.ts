import type { Services } from '../shell/services';

type Needs = Pick<Services, 'links'>;

const isPage = (address: string) => /^https?:\/\//i.test(address);

/** Opens an address that comes from the booking partner, if it is a web page. */
export function openPage({ links }: Needs, address = ''): void {
  if (isPage(address)) links.openWrittenLink(address);
}

/** Opens a payment page. The page keeps access to this window, because it sends the result of the payment here. */
export function openPaymentPage({ links }: Needs, address = ''): void {
  if (isPage(address)) links.openLink(address);
}
